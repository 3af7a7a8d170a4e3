import { isAddress } from 'viem';
import { controlWorld } from '../controlWorld';

/** Funds an account on the perps exchange, and gives it dollars on Arbitrum for deposits. */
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
