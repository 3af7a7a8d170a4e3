import { join } from 'node:path';
import type { BrowserCommand } from 'vitest/node';

declare module 'vitest/browser' {
  interface BrowserCommands {
    startWorld(): Promise<string>;
  }
}

/** Starts local back ends for the page that asks, until the end of the run, and returns their address. */
export const startWorld: BrowserCommand<[]> = async ({ project }) => {
  const local = await project.import<typeof import('local-world')>(join(project.config.root, 'local/index.ts'));
  const world = await local.startLocalWorld({});
  project.vitest.onClose(() => world.stop());
  // The first request to a stand-in loads it. On a busy machine a wallet would give up on these, and ask again only later.
  const control = local.controlWorld(world.url);
  await Promise.all(['accounts', 'authentication'].map((service) => control.setScenario(service, 'normal')));
  return world.url;
};
