import { startLocalWorld } from 'local-world';
import { importFromApp } from './importFromApp';
import type { Measure } from './measure';

/** What a dapp's reads cost beside those of the wallet itself. */
export async function measureDapps(): Promise<Measure[]> {
  const world = await startLocalWorld({ blocks: 'manual' });
  // Read when the app's modules are loaded.
  process.env.EXPO_PUBLIC_LOCAL_WORLD = world.url;
  try {
    return await (await importFromApp<typeof import('./insideDapps')>('./tools/bench/insideDapps.ts')).measure();
  } finally {
    await world.stop();
  }
}
