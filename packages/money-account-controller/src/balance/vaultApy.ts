/*
 * Checks the raw performance response and reshapes it into a `VaultApy`.
 * `normalizeVaultApyResponse` takes the schema's output type, so parsing comes first; it converts
 * the yields with `convertAprToApy` and copies fees and allocations as they are.
 */
import * as v from 'valibot';
import type { VaultApy } from '../types';

/**
 * `finite` refuses Infinity, which `JSON.parse` returns for a number as large as 1e999.
 */
const Rate = v.pipe(v.number(), v.finite());
const OptionalRate = v.optional(Rate);

export const VaultApyRawResponseStruct = v.object({
  Response: v.object({
    aggregation_period: v.optional(v.string()),
    apy: Rate,
    chain_allocation: v.optional(v.record(v.string(), Rate)),
    fees: OptionalRate,
    global_apy_breakdown: v.optional(
      v.object({ fee: OptionalRate, maturity_apy: OptionalRate, real_apy: OptionalRate }),
    ),
    performance_fees: OptionalRate,
    real_apy_breakdown: v.optional(
      v.array(
        v.object({
          allocation: OptionalRate,
          apy: OptionalRate,
          apy_net: OptionalRate,
          chain: v.optional(v.string()),
          protocol: v.optional(v.string()),
        }),
      ),
    ),
    timestamp: v.string(),
  }),
});
export type VaultApyRawResponse = v.InferOutput<typeof VaultApyRawResponseStruct>;

export function normalizeVaultApyResponse({ Response: raw }: VaultApyRawResponse): VaultApy {
  const breakdown = raw.global_apy_breakdown;
  return {
    aggregationPeriod: raw.aggregation_period,
    apy: convertAprToApy(raw.apy),
    chainAllocation: raw.chain_allocation,
    fees: raw.fees,
    globalApyBreakdown: breakdown && {
      fee: breakdown.fee,
      maturityApy: convertAprToApy(breakdown.maturity_apy),
      realApy: convertAprToApy(breakdown.real_apy),
    },
    performanceFees: raw.performance_fees,
    realApyBreakdown: raw.real_apy_breakdown?.map(({ allocation, apy, apy_net, chain, protocol }) => ({
      allocation,
      apy: convertAprToApy(apy),
      apyNet: convertAprToApy(apy_net),
      chain,
      protocol,
    })),
    timestamp: raw.timestamp,
  };
}

/** Adds daily compounding. */
export function convertAprToApy<Rate extends number | undefined>(rate: Rate): Rate {
  // Undefined and zero are returned unchanged, so an absent rate stays absent instead of becoming
  // NaN. A rate of 0.05 becomes (1 + 0.05 / 365) ** 365 - 1, about 0.0513.
  return (rate ? (1 + rate / 365) ** 365 - 1 : rate) as Rate;
}
