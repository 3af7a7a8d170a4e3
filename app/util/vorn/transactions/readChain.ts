/*
 * Reads a wallet's token and staking state through `eth_call` and turns the node's hex answers
 * into numbers. The readers that take plain strings pass the addresses through `requireAddress`
 * before the first request, while the helpers for a single token use them as given. Answers of one
 * number go through `requireQuantity`, which throws on anything unreadable, and the staking
 * answers go through viem's decoder. Reads made together are separate requests for the latest
 * block, so their values can stem from neighbouring blocks.
 */
import type { Provider } from '@nembra/network-controller';
import { type Hex, isRecord, readAmount } from '@nembra/primitives';
import { VORN_STAKING_ABI, VORN_TOKEN_ABI, type VornPublicConfig } from '@nembra/vorn-protocol';
import { decodeFunctionResult, encodeFunctionData } from 'viem';
import { requireAddress } from './buildTransactions';
import { VornPaymentError } from './errors';
import { withProviderRequestTimeout } from './receipts';

export type VornTokenState = { balanceRaw: bigint; allowanceRaw: bigint };

/** The owner's VORN balance, and its allowance for the staking contract. */
export async function readVornTokenState(
  provider: Provider,
  config: VornPublicConfig,
  givenOwner: string,
): Promise<VornTokenState> {
  const owner = requireAddress(givenOwner, 'owner');
  const token = requireAddress(config.vornToken, 'token');
  const spender = requireAddress(config.stakingAddress, 'staking contract');
  const [balanceRaw, allowanceRaw] = await Promise.all([
    readTokenBalance(provider, token, owner),
    readTokenAllowance(provider, token, owner, spender),
  ]);
  return { balanceRaw, allowanceRaw };
}

export type VornStake = VornTokenState & {
  stakedRaw: bigint;
  rewardRaw: bigint;
  isAutomatic: boolean;
  /** The auto-compound interval in seconds, and the time of the last run in seconds since 1970. */
  interval: number;
  compoundedAt: number;
  isPaused: boolean;
};

export async function readVornStake(provider: Provider, config: VornPublicConfig, owner: string): Promise<VornStake> {
  const contract = requireAddress(config.stakingAddress, 'staking contract');
  // The same object serves to encode the call and to decode its answer, so the two cannot drift
  // apart.
  const account = { abi: VORN_STAKING_ABI, functionName: 'accountOf', args: [requireAddress(owner, 'owner')] } as const;
  const pause = { abi: VORN_STAKING_ABI, functionName: 'paused' } as const;
  // The stake is complete or not there at all: if one of these reads fails, the whole call
  // rejects.
  const [state, held, paused] = await Promise.all([
    readVornTokenState(provider, config, owner),
    callContract(provider, contract, encodeFunctionData(account)),
    callContract(provider, contract, encodeFunctionData(pause)),
  ]);
  // The values are taken by position, so this list must follow the order of the outputs of
  // `accountOf` in the ABI. The empty place skips the fourth output.
  const [stakedRaw, rewardRaw, isAutomatic, , interval, compoundedAt] = decodeFunctionResult({
    ...account,
    data: held as Hex,
  });
  return {
    ...state,
    stakedRaw,
    rewardRaw,
    isAutomatic,
    interval: Number(interval),
    compoundedAt: Number(compoundedAt),
    isPaused: decodeFunctionResult({ ...pause, data: paused as Hex }),
  };
}

/** The owner's raw balances, by token address in lower case. */
export async function readVornTokenBalances(
  provider: Provider,
  tokens: readonly string[],
  givenOwner: string,
): Promise<Record<string, bigint>> {
  const owner = requireAddress(givenOwner, 'owner');
  // Duplicates are dropped after the check, so entries that come out of it alike cost one request.
  const addresses = [...new Set(tokens.map((token) => requireAddress(token, 'token')))];
  const read = async (token: Hex) => [token, await readTokenBalance(provider, token, owner)] as const;
  // An empty list gives an empty record. A single token that cannot be read makes the whole call
  // reject, so no balance is silently left out.
  return Object.fromEntries(await Promise.all(addresses.map(read)));
}

export async function readTokenBalance(provider: Provider, token: Hex, owner: Hex): Promise<bigint> {
  const data = encodeFunctionData({ abi: VORN_TOKEN_ABI, functionName: 'balanceOf', args: [owner] });
  // A `uint256` answer is a single 32-byte word, so it can be read directly as a hex number: a
  // word of zeros that ends in 2a gives 42n.
  return requireQuantity(await callContract(provider, token, data), 'token balance');
}

/** Undefined if the token's contract does not exist. */
export async function readTokenDecimals(provider: Provider, token: Hex): Promise<bigint | undefined> {
  const data = encodeFunctionData({ abi: VORN_TOKEN_ABI, functionName: 'decimals' });
  const answer = await callContract(provider, token, data);
  // A call to an address without code succeeds with empty data. This test comes before the
  // parsing, because '0x' holds no number. A failed request still rejects, so undefined does not
  // stand for a node error.
  return answer === '0x' ? undefined : requireQuantity(answer, 'token decimals');
}

async function readTokenAllowance(provider: Provider, token: Hex, owner: Hex, spender: Hex): Promise<bigint> {
  const data = encodeFunctionData({ abi: VORN_TOKEN_ABI, functionName: 'allowance', args: [owner, spender] });
  return requireQuantity(await callContract(provider, token, data), 'allowance');
}

export type VornBlock = { number: number; timeSeconds: number };

/** Reads a block, by default the latest one. */
export async function readVornBlock(provider: Provider, block: Hex | 'latest' = 'latest'): Promise<VornBlock> {
  const request = () => provider.request({ method: 'eth_getBlockByNumber', params: [block, false] });
  const answer = await withProviderRequestTimeout(request).catch(() => undefined);
  // A failed request, a timeout and the null answer for an unknown block all come to an empty
  // record here, so the test below is the one place that reports them.
  const { number, timestamp } = isRecord(answer) ? answer : {};
  const [height, time] = [readAmount(number), readAmount(timestamp)];
  if (height === undefined || time === undefined) throw new VornPaymentError('RPC_UNAVAILABLE');
  return { number: Number(height), timeSeconds: Number(time) };
}

export const callContract = (provider: Provider, to: Hex, data: Hex): Promise<unknown> =>
  provider.request({ method: 'eth_call', params: [{ to, data }, 'latest'] });

/** Parses a hex quantity of at most 256 bits from a node's response. */
export function requireQuantity(answer: unknown, name: string): bigint {
  // The prefix is required because nodes send quantities as hex text: '0x2a' gives 42n, while the
  // number 42 and the text '42' are refused.
  const amount = typeof answer === 'string' && answer.startsWith('0x') ? readAmount(answer) : undefined;
  if (amount === undefined) throw new Error(`Invalid VORN ${name} response`);
  return amount;
}
