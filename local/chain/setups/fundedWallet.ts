/*
 * Mints 2500 of each listed token to the funded wallet's first address. The tokens must already be
 * placed.
 */
import { testWallets } from '../../wallets';
import type { FreshChain } from '../FreshChain';
import { tokens } from '../tokens';

export async function lay(chain: FreshChain): Promise<void> {
  const [to] = testWallets.funded.addresses;
  for (const token of Object.values(tokens)) await chain.mint({ token, to, amount: '2500' });
}
