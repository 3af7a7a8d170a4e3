import { address, getU32Encoder, getU64Encoder, type Instruction } from '@solana/kit';
import type { Rpc } from './rpc';

const COMPUTE_BUDGET = address('ComputeBudget111111111111111111111111111111');
/** In millionths of the smallest unit, for each compute unit. */
const HIGHEST_PRICE = 1_000_000;

/** The recent priority fee for transactions that change the same accounts. */
export async function fetchPriority(rpc: Rpc, accounts: readonly string[]): Promise<number> {
  const fees = await rpc<{ prioritizationFee: number }[]>('getRecentPrioritizationFees', accounts);
  const paid = fees.map(({ prioritizationFee }) => prioritizationFee).sort((a, b) => a - b);
  const usual = paid[Math.floor(paid.length * 0.75)] ?? 0;
  return Math.min(Math.max(Math.ceil(usual), 0), HIGHEST_PRICE);
}

/** `steps`: the transaction's limit of compute units. */
export const payPriority = (price: number, steps: number): Instruction[] =>
  price === 0
    ? []
    : [
        { programAddress: COMPUTE_BUDGET, data: Uint8Array.of(2, ...getU32Encoder().encode(steps)) },
        { programAddress: COMPUTE_BUDGET, data: Uint8Array.of(3, ...getU64Encoder().encode(price)) },
      ];

export const getPriorityFee = (price: number, steps: number) => BigInt(Math.ceil((price * steps) / 1_000_000));
