import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { EXPO_ENV } from '../lib/bundle';

/** Builds the app and starts it on a connected phone or emulator. */
export async function main(): Promise<void> {
  const sdk = process.env.ANDROID_HOME ?? process.env.ANDROID_SDK_ROOT;
  if (!sdk || !existsSync(join(sdk, 'platform-tools'))) {
    console.error(
      'The Android SDK was not found. Install it (with platform-tools) and set ANDROID_HOME to its folder.',
    );
    process.exitCode = 1;
    return;
  }
  const { status } = spawnSync('npx', ['expo', 'run:android'], {
    stdio: 'inherit',
    env: { ...process.env, ...EXPO_ENV },
  });
  process.exitCode = status ?? 1;
}
