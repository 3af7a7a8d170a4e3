import { fork } from 'node:child_process';
import { once } from 'node:events';
import { join } from 'node:path';
import type { BrowserCommand } from 'vitest/node';

declare module 'vitest/browser' {
  interface BrowserCommands {
    startWorld(): Promise<string>;
  }
}

/**
 * Starts local back ends for the page that asks, until the end of the run, and returns their address. They have a process
 * of their own: within this one, each page would wait for the back ends of all others.
 */
export const startWorld: BrowserCommand<[]> = async ({ project }) => {
  const world = fork(join(project.config.root, 'tools/test/runWorld.ts'), { execArgv: ['--import', 'tsx'] });
  const ended = once(world, 'exit');
  project.vitest.onClose(async () => {
    if (world.connected) world.disconnect();
    await ended;
  });
  const [url] = await Promise.race([once(world, 'message'), ended]);
  if (typeof url !== 'string') throw new Error('The local back ends did not start');
  return url;
};
