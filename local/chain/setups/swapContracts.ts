/*
 * Writes the runtime bytecode of four contracts to their fixed addresses in parallel. The setup in
 * swapPools.ts calls the router, so this one has to run first.
 */
import { readContract } from '../contracts';
import type { FreshChain } from '../FreshChain';
import { swapContracts } from '../swapPlaces';

/** Places the contracts, none of which has a constructor. */
export async function lay(chain: FreshChain): Promise<void> {
  // Each key must also be a key of swapContracts.
  const names = { router: 'Router', bridge: 'Bridge', settlement: 'Settlement', till: 'Till' } as const;
  await Promise.all(
    Object.entries(names).map(async ([place, name]) => {
      const { deployedBytecode } = await readContract(`swaps/${name}`);
      await chain.rpc('anvil_setCode', [swapContracts[place as keyof typeof names], deployedBytecode]);
    }),
  );
}
