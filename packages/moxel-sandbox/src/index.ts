import { SANDBOX_SCRIPT } from './sandboxScript';

/** The script that locks its page down and then runs one Moxel, as the wallet's messages say. */
export function getSandboxScript(): string {
  return SANDBOX_SCRIPT;
}

/**
 * The page of one Moxel. The compartment inside keeps the code from the network; the page's own policy does so once more
 * for a Moxel that was not granted it.
 */
export function createSandboxPage({ hasNetwork }: { hasNetwork: boolean }): string {
  const policy = [
    "default-src 'none'",
    "script-src 'unsafe-inline' 'unsafe-eval'",
    ...(hasNetwork ? ['connect-src *'] : []),
  ].join('; ');
  // No text inside a script may end it.
  const script = SANDBOX_SCRIPT.replace(/<\/(?=script)/gi, '<\\/').replaceAll('<!--', '<\\!--');
  return `<!doctype html><html><head><meta charset="utf-8">
<meta http-equiv="Content-Security-Policy" content="${policy}"></head><body><script>${script}</script></body></html>`;
}
