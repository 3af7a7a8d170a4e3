import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { installPackage } from './installPackage.ts';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

/** Without these arguments, a headless browser contacts its maker's hosts, which delays tests without a network. */
export const CHROMIUM_ARGS = [
  '--disable-quic',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
];

export function findChromium(): string | undefined {
  const folders = (process.env.PATH ?? '').split(delimiter);
  const candidates = folders.flatMap((folder: string) => NAMES.map((name) => join(folder, name)));
  return process.env.CHROMIUM_PATH ?? candidates.find((path: string) => existsSync(path));
}

/** Finds Chromium, or tries to install it. If that fails, the error says what to do. */
export function ensureChromium(): string {
  const found = findChromium();
  if (found) return found;
  installPackage('chromium');
  const installed = findChromium();
  if (!installed) {
    throw new Error(
      'Chromium is needed for the browser tests. Install it (Debian: apt-get install chromium) or set CHROMIUM_PATH.',
    );
  }
  return installed;
}
