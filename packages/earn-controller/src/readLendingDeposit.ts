import type { Hex } from '@nembra/primitives';
import { decodeFunctionData } from 'viem';
import { lendingPoolAbi } from './lendingPoolAbi';

/** The token and amount that a call lends to a pool, in smallest units. Undefined for any other call. */
export function readLendingDeposit(data: string | undefined): { asset: Hex; amount: bigint } | undefined {
  try {
    const { functionName, args } = decodeFunctionData({ abi: lendingPoolAbi, data: data as Hex });
    return functionName === 'supply' ? { asset: args[0], amount: args[1] } : undefined;
  } catch {
    return undefined;
  }
}
