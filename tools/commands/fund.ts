import { fundAccount } from 'local-world';
import { isAddress } from 'viem';
import { findRunningWorld } from '../lib/world';

/** Pays an address coins and a token on the chain of the running `npm start`. */
export async function main([address = '']: string[]): Promise<void> {
  if (!isAddress(address))
    return refuse('Name the address that the wallet shows under "Add funds": npm run fund -- 0x…');
  const worldUrl = await findRunningWorld();
  if (!worldUrl) return refuse('No local chain is running. Start it with npm start, in another terminal.');
  const paid = await fundAccount({ worldUrl, address });
  console.log(`${address} has received ${paid} on Ethereum. The wallet shows them within half a minute.`);
}

function refuse(reason: string): void {
  console.error(reason);
  process.exitCode = 1;
}
