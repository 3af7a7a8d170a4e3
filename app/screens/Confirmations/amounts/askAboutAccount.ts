import { type Hex, isHex } from '@nembra/primitives';
import { getUpToDateProvider } from '~/util/transactions';

/** Asks the node for a number about an account at the newest block, because a cached one may be outdated. */
export async function askAboutAccount(
  chainId: Hex,
  method: 'eth_getBalance' | 'eth_getTransactionCount',
  address: string,
): Promise<Hex> {
  const provider = await getUpToDateProvider(chainId);
  const answer = await provider.request<unknown>({ method, params: [address, 'latest'] });
  if (!isHex(answer) || answer === '0x') throw new Error(`The node answered ${method} with no number`);
  return answer;
}
