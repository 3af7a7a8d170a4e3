/*
 * Places the shared allowance contract first and then the permit tokens, one at a time.
 */
import type { FreshChain } from '../FreshChain';
import { permitContracts } from '../permitContracts';

/** Places unlisted tokens with permits, and the shared allowance contract. */
export async function lay(chain: FreshChain): Promise<void> {
  // Every other entry counts as a token, so a new one needs a contract, name, symbol and decimals.
  const { sharedAllowances, ...tokens } = permitContracts;
  await chain.place({ contract: 'permits/SharedAllowances', address: sharedAllowances });
  for (const { address, contract, name, symbol, decimals } of Object.values(tokens)) {
    await chain.place({ contract, address, args: [name, symbol, decimals] });
  }
}
