import { startLocalWorld } from 'local-world';
import { importFromApp } from './importFromApp';
import type { Measure } from './measure';

/** Compares the time of a dapp's reads with that of the wallet's own reads. */
export async function measureDapps(): Promise<Measure[]> {
  const world = await startLocalWorld({ blocks: 'manual' });
  // The app's modules read this setting when they are loaded.
  process.env.EXPO_PUBLIC_LOCAL_WORLD = world.url;
  try {
    return await (await importFromApp<typeof import('./insideDapps')>('./tools/bench/insideDapps.ts')).measure();
  } finally {
    await world.stop();
  }
}
