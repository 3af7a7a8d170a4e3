/*
 * Writes the runtime bytecode of two contracts to fixed addresses, both at once.
 */
import { readContract } from '../contracts';
import type { FreshChain } from '../FreshChain';
import { solverContracts } from '../payPlaces';

/** Places the contracts, none of which has a constructor. */
export async function lay(chain: FreshChain): Promise<void> {
  // Each key must also exist in solverContracts, which supplies the address for the named
  // contract.
  const names = { desk: 'SolverDesk', runner: 'SolverRunner' } as const;
  await Promise.all(
    Object.entries(names).map(async ([place, name]) => {
      const { deployedBytecode } = await readContract(`pay/${name}`);
      await chain.rpc('anvil_setCode', [solverContracts[place as keyof typeof names], deployedBytecode]);
    }),
  );
}
