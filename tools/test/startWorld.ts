import { join } from 'node:path';
import type { BrowserCommand } from 'vitest/node';

declare module 'vitest/browser' {
  interface BrowserCommands {
    startWorld(): Promise<string>;
  }
}

/** Starts a local world for the page that asks, until the end of the run, and answers with its address. */
export const startWorld: BrowserCommand<[]> = async ({ project }) => {
  const local = await project.import<typeof import('local-world')>(join(project.config.root, 'local/index.ts'));
  const world = await local.startLocalWorld({});
  project.vitest.onClose(() => world.stop());
  return world.url;
};
