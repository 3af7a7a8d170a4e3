import { controlWorld } from 'local-world/control';
import { findRunningWorld } from '../lib/world';

/** Pays money to an address on the local chains of the running `npm start`. */
export async function main([address = '']: string[]): Promise<void> {
  const worldUrl = await findRunningWorld();
  if (!worldUrl) return refuse('No local chain is running. Start it with npm start, in another terminal.');
  try {
    const paid = await controlWorld(worldUrl).run('world', 'fund', { address });
    console.log(`${address} has received ${paid}. The wallet shows them within half a minute.`);
  } catch (error) {
    refuse((error as Error).message);
  }
}

function refuse(reason: string): void {
  console.error(reason);
  process.exitCode = 1;
}
