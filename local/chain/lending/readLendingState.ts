import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import type { Hex } from 'viem';
import { keepOnDisk } from '../keepOnDisk';
import { lentTokens } from '../lendingPlaces';

const MAKERS = ['./buildLendingState.ts', '../lendingPlaces.ts'].map((path) => new URL(path, import.meta.url));

const require = createRequire(import.meta.url);

/** The initial state of a chain's lending pool, for "anvil_loadState". */
export async function readLendingState(chainId: number): Promise<Hex> {
  const { version } = require('@aave/core-v3/package.json');
  const makers = await Promise.all(MAKERS.map((file) => readFile(file, 'utf8')));
  return keepOnDisk({
    from: [`${chainId}`, version, ...makers],
    make: async () => (await import('./buildLendingState')).buildLendingState(chainId),
  });
}

export async function buildAllLendingStates(): Promise<void> {
  for (const chainId of Object.keys(lentTokens)) await readLendingState(Number(chainId));
}
