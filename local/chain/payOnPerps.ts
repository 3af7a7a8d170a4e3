import { isAddress } from 'viem';
import { controlWorld } from '../controlWorld';

/** The exchange for perpetuals credits an account, and gives it dollars on Arbitrum to pay in. */
export async function payOnPerps({
  worldUrl,
  address,
}: {
  worldUrl: string;
  address: string;
}): Promise<string | undefined> {
  if (!isAddress(address)) return undefined;
  const amount = await controlWorld(worldUrl).run('hyperliquid', 'fund', { wallet: address });
  return `${amount} USDC on Arbitrum and as many for perps`;
}
