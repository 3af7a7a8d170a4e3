/*
 * Compares the allowance on the chain with the amount a spender needs, and builds the missing
 * approval without sending it. The caller has to get it mined before the trade that relies on it.
 */
import type { EvmTransactionData } from '@nembra/bridge-controller';
import { ZERO_ADDRESS } from '@nembra/primitives';
import { type Address, encodeFunctionData, erc20Abi } from 'viem';
import type { Surroundings } from '../backend';

export const APPROVAL_GAS = 70_000;

type Allowance = { chainId: number; from: Address; token: Address; spender: Address; amount: bigint };

/** An approval of exactly the amount; undefined when the allowance is large enough. */
export async function approve(
  world: Surroundings,
  { chainId, from, token, spender, amount }: Allowance,
): Promise<EvmTransactionData | undefined> {
  // The chain's own coin has no token contract to ask.
  if (token === ZERO_ADDRESS) return undefined;
  const contract = { address: token, abi: erc20Abi } as const;
  const allowed = await world
    .chain(chainId)
    .readContract({ ...contract, functionName: 'allowance', args: [from, spender] });
  // An allowance of 100 covers 60. With 50, the new approval of 60 replaces the old one instead of
  // adding to it.
  if (allowed >= amount) return undefined;
  const data = encodeFunctionData({ ...contract, functionName: 'approve', args: [spender, amount] });
  return { chainId, from, to: token, value: '0x0', data, gasLimit: APPROVAL_GAS };
}
