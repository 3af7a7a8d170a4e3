/*
 * Reads balances, decimals and allowances from a node at its latest block and returns them as
 * bigints. The token reads share one eth_call helper, while the balance of the source token comes
 * from either that helper or eth_getBalance. An undefined result means that the amount is unknown,
 * which callers must keep apart from zero.
 */
import { encodeAddress, encodeBalanceOf, type Provider } from '@nembra/network-controller';
import { type Hex, isNativeAddress, readAmount, toChecksumAddress } from '@nembra/primitives';

type NodeProvider = Pick<Provider, 'request'>;

async function readWholeNumber(provider: NodeProvider, to: string, data: Hex): Promise<bigint | undefined> {
  return readAmount(await provider.request({ method: 'eth_call', params: [{ to, data }, 'latest'] }));
}

export function fetchTokenBalance(
  tokenAddress: string,
  walletAddress: string,
  provider: NodeProvider,
): Promise<bigint | undefined> {
  return readWholeNumber(provider, tokenAddress, encodeBalanceOf(walletAddress));
}

export function fetchDecimals(tokenAddress: string, provider: NodeProvider): Promise<bigint | undefined> {
  return readWholeNumber(provider, tokenAddress, '0x313ce567');
}

export function fetchAllowance(
  tokenAddress: string,
  owner: string,
  spender: string,
  provider: NodeProvider,
): Promise<bigint | undefined> {
  // The owner comes before the spender; swapped, the call would ask for the opposite allowance.
  return readWholeNumber(provider, tokenAddress, `0xdd62ed3e${encodeAddress(owner)}${encodeAddress(spender)}`);
}

export async function calcLatestSrcBalance(
  provider: NodeProvider,
  walletAddress: string,
  tokenAddress: string | undefined,
  chainId: string | undefined,
): Promise<bigint | undefined> {
  // The chain id is only checked for presence: the provider decides which chain is read.
  if (!tokenAddress || !chainId) return undefined;
  if (!isNativeAddress(tokenAddress)) return fetchTokenBalance(tokenAddress, walletAddress, provider);
  const params = [toChecksumAddress(walletAddress), 'latest'];
  return readAmount(await provider.request({ method: 'eth_getBalance', params }));
}

export async function hasSufficientBalance(
  provider: NodeProvider,
  walletAddress: string,
  tokenAddress: string,
  amount: string,
  chainId: string,
): Promise<boolean> {
  const balance = await calcLatestSrcBalance(provider, walletAddress, tokenAddress, chainId);
  // An unknown balance counts as insufficient, and an equal one suffices. BigInt throws on
  // fractions such as '1.5', so the amount must be in the smallest unit.
  return balance !== undefined && balance >= BigInt(amount);
}
