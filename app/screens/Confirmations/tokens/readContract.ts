/*
 * Calls a read-only method of a contract through the provider of the given network client: it
 * encodes the call, sends it as `eth_call` and decodes the answer.
 */
import type { Hex } from '@nembra/primitives';
import { decodeFunctionResult, encodeFunctionData, parseAbi } from 'viem';
import Engine from '~/core/Engine';

const ABI = parseAbi([
  'function balanceOf(address owner) view returns (uint256)',
  'function decimals() view returns (uint8)',
  'function name() view returns (string)',
  'function symbol() view returns (string)',
  'function supportsInterface(bytes4 interfaceId) view returns (bool)',
]);

/**
 * Has to match `ABI` by hand, because the casts below switch off viem's own inference. A `uint256`
 * decodes to a bigint, a `uint8` to a number.
 */
type Answers = { balanceOf: bigint; decimals: number; name: string; symbol: string; supportsInterface: boolean };

/** Asks a token contract. Fails when the node does not answer, or the contract has no such method. */
export async function readContract<Method extends keyof Answers>(
  { address, networkClientId }: { address: string; networkClientId: string },
  functionName: Method,
  ...args: string[]
): Promise<Answers[Method]> {
  const { provider } = Engine.context.NetworkController.getNetworkClientById(networkClientId);
  const method = { abi: ABI as readonly unknown[], functionName: functionName as string };
  const params = [{ to: address, data: encodeFunctionData({ ...method, args }) }, 'latest'];
  const data = await provider.request<Hex>({ method: 'eth_call', params });
  // An address without code answers with empty data, `0x`, and decoding that throws.
  return decodeFunctionResult({ ...method, data }) as Answers[Method];
}
