/*
 * Looks up the network client of a chain, sends it one balance or nonce query, and returns the hex
 * answer.
 */
import { type Hex, isHex } from '@nembra/primitives';
import { Engine } from '~/core/Engine';

/** A number about an account, as of the newest block. */
export async function askNode(
  chainId: Hex,
  method: 'eth_getBalance' | 'eth_getTransactionCount',
  address: string,
): Promise<Hex> {
  const { NetworkController } = Engine.context;
  const { provider } = NetworkController.getNetworkClientById(NetworkController.findNetworkClientIdByChainId(chainId));
  const answer = await provider.request<unknown>({ method, params: [address, 'latest'] });
  // An empty '0x' is refused here because BigInt('0x') would throw later.
  if (!isHex(answer) || answer === '0x') throw new Error(`The node answered ${method} with no number`);
  return answer;
}
