import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { EXPO_ENV } from '../lib/bundle';
import { stopAll, stopOnSignals } from '../lib/processes';
import { startWorld } from '../lib/world';

/** Builds the app and starts it on a connected phone or emulator, with the local back ends of this machine. */
export async function main(): Promise<void> {
  const sdk = process.env.ANDROID_HOME ?? process.env.ANDROID_SDK_ROOT;
  if (!sdk || !existsSync(join(sdk, 'platform-tools'))) {
    return fail('The Android SDK was not found. Install it (with platform-tools) and set ANDROID_HOME to its folder.');
  }

  stopOnSignals();
  const { child, port, url } = await startWorld();
  child.stdout?.pipe(process.stdout);
  child.stderr?.pipe(process.stderr);
  // The back ends listen on this machine's loopback address only. adb forwards the phone's own to it.
  const reverse = spawnSync(join(sdk, 'platform-tools', 'adb'), ['reverse', `tcp:${port}`, `tcp:${port}`]);
  if (reverse.status === 0) {
    const env = { ...process.env, ...EXPO_ENV, EXPO_PUBLIC_LOCAL_WORLD: url };
    process.exitCode = await runInFront('npx', ['expo', 'run:android'], env);
  } else {
    fail('No phone or emulator answers. Connect just one, with USB debugging allowed, and try again.');
  }
  await stopAll();
}

async function runInFront(command: string, args: string[], env: NodeJS.ProcessEnv): Promise<number> {
  const [code] = await once(spawn(command, args, { stdio: 'inherit', env }), 'exit');
  return code ?? 1;
}

function fail(message: string): void {
  console.error(message);
  process.exitCode = 1;
}
