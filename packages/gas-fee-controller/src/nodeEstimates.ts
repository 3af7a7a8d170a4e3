/*
 * Estimates fees from the network's node alone. estimateFromFeeHistory derives three levels from
 * the base fee and the tips of recent blocks, and asks for the gas price only if no tips are
 * found. readGasPrice offers that price as an estimate of its own. Calculations stay in wei as
 * bigint and become gwei strings at the end.
 */
import type { Provider } from '@nembra/network-controller';
import { QuantitySchema } from '@nembra/primitives';
import * as v from 'valibot';
import { formatGwei } from 'viem';
import { type FeeMarketLevel, GasEstimateType, type GasFeeData } from './types';

/**
 * At least one base fee is required, so reading the last one below cannot give undefined. Rewards
 * may be missing or null, which counts as no tips.
 */
const FeeHistorySchema = v.object({
  baseFeePerGas: v.pipe(v.array(QuantitySchema), v.minLength(1)),
  reward: v.nullish(v.array(v.array(QuantitySchema))),
});

/**
 * The tip of each level is a percentile of recent transactions. `baseFeePercent` leaves room for the base fee, which
 * rises by at most an eighth per block.
 */
const LEVELS = {
  low: { tipPercentile: 10, baseFeePercent: 110n, minWaitTimeEstimate: 15_000, maxWaitTimeEstimate: 60_000 },
  medium: { tipPercentile: 30, baseFeePercent: 150n, minWaitTimeEstimate: 15_000, maxWaitTimeEstimate: 45_000 },
  high: { tipPercentile: 60, baseFeePercent: 200n, minWaitTimeEstimate: 0, maxWaitTimeEstimate: 15_000 },
} as const;
const BLOCK_COUNT = 5;
/**
 * 0.001 gwei.
 */
const LOWEST_TIP_WEI = 1_000_000n;

/** Calculates the levels from the latest blocks. */
export async function estimateFromFeeHistory(provider: Provider): Promise<GasFeeData> {
  // The order of LEVELS sets the order of the percentiles, and so the indexes 0, 1 and 2 passed to
  // toLevel.
  const percentiles = Object.values(LEVELS).map(({ tipPercentile }) => tipPercentile);
  const answer = await provider.request({
    method: 'eth_feeHistory',
    params: [`0x${BLOCK_COUNT.toString(16)}`, 'latest', percentiles],
  });
  const { baseFeePerGas, reward } = v.parse(FeeHistorySchema, answer);
  // The last entry belongs to the block after the newest one, which is the earliest that a new
  // transaction can enter.
  const baseFeeWei = BigInt(baseFeePerGas.at(-1)!);

  // Takes one column of the rewards per level and its median over the blocks, so a single unusual
  // block has little effect. Blocks without a value are skipped.
  const tipsWei = percentiles.map((_, index) =>
    median((reward ?? []).flatMap((block) => (block[index] ? [BigInt(block[index])] : []))),
  );
  // Empty blocks show no tips, even on a network with a minimum tip.
  const askedTipWei = tipsWei.some(Boolean) ? 0n : (await readGasPriceWei(provider).catch(() => 0n)) - baseFeeWei;

  const toLevel = (level: keyof typeof LEVELS, index: number): FeeMarketLevel => {
    const { baseFeePercent, tipPercentile: _, ...waitingTimes } = LEVELS[level];
    // A tip of 0n counts as missing. The asked tip can be negative, when the gas price is below
    // the base fee or could not be read; the lower limit covers that as well.
    const tipWei = max(tipsWei[index] || askedTipWei, LOWEST_TIP_WEI);
    return {
      suggestedMaxPriorityFeePerGas: formatGwei(tipWei),
      suggestedMaxFeePerGas: formatGwei((baseFeeWei * baseFeePercent) / 100n + tipWei),
      ...waitingTimes,
    };
  };
  return {
    gasEstimateType: GasEstimateType.FeeMarket,
    gasFeeEstimates: {
      low: toLevel('low', 0),
      medium: toLevel('medium', 1),
      high: toLevel('high', 2),
      estimatedBaseFee: formatGwei(baseFeeWei),
    },
  };
}

export async function readGasPrice(provider: Provider): Promise<GasFeeData> {
  return {
    gasEstimateType: GasEstimateType.GasPrice,
    gasFeeEstimates: { gasPrice: formatGwei(await readGasPriceWei(provider)) },
  };
}

async function readGasPriceWei(provider: Provider): Promise<bigint> {
  return BigInt(v.parse(QuantitySchema, await provider.request({ method: 'eth_gasPrice', params: [] })));
}

/**
 * An even count gives the upper middle value: 1, 2, 3, 4 gives 3. An empty list gives 0n. The
 * comparator returns numbers because sort cannot use a bigint difference.
 */
function median(values: bigint[]): bigint {
  const sorted = [...values].sort((a, b) => (a < b ? -1 : Number(a > b)));
  return sorted[Math.floor(sorted.length / 2)] ?? 0n;
}

/**
 * Math.max does not accept bigint.
 */
function max(left: bigint, right: bigint): bigint {
  return left > right ? left : right;
}
