import type { FreshChain } from '../FreshChain';
import { permitContracts } from '../permitContracts';

/** Tokens that nobody lists, as a site may bring them, and what keeps allowances for many tokens. */
export async function lay(chain: FreshChain): Promise<void> {
  const { sharedAllowances, ...tokens } = permitContracts;
  await chain.place({ contract: 'permits/SharedAllowances', address: sharedAllowances });
  for (const { address, contract, name, symbol, decimals } of Object.values(tokens)) {
    await chain.place({ contract, address, args: [name, symbol, decimals] });
  }
}
