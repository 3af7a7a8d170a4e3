/*
 * Loads a saved lending state for the chain, then mints the lent tokens to their receipt
 * contracts.
 */
import type { FreshChain } from '../FreshChain';
import { readLendingState } from '../lending/readLendingState';
import { BORROWED_BY_OTHERS, LENT_BY_OTHERS, lentTokens } from '../lendingPlaces';

export async function lay(chain: FreshChain): Promise<void> {
  await chain.rpc('anvil_loadState', [await readLendingState(chain.chainId)]);
  for (const { token, receipt } of lentTokens[chain.chainId] ?? []) {
    // The borrowed part has left the receipt contract, so it holds only the difference.
    await chain.mint({ token, to: receipt.address, amount: `${LENT_BY_OTHERS - BORROWED_BY_OTHERS}` });
  }
}
