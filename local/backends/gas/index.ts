import { formatGwei } from 'viem/utils';
import { rpc } from '../../chain/rpc';
import { type Backend, notFound, type Respond, type Surroundings } from '../backend';

type Prices = { baseFeeWei: bigint; tipWei: bigint };

const LEVELS = {
  low: { basePercent: 110n, tipPercent: 100n, minWaitTimeEstimate: 15_000, maxWaitTimeEstimate: 60_000 },
  medium: { basePercent: 150n, tipPercent: 150n, minWaitTimeEstimate: 15_000, maxWaitTimeEstimate: 45_000 },
  high: { basePercent: 200n, tipPercent: 200n, minWaitTimeEstimate: 0, maxWaitTimeEstimate: 15_000 },
} as const;
type Level = keyof typeof LEVELS;

/**
 * Current gas prices of a chain: GET /networks/<chain id>/suggestedGasFees, or /gasPrices for chains with one price.
 * Amounts are decimal texts in gwei.
 */
export function createGas({ worldUrl }: Surroundings) {
  const answer =
    (readPrices: (chainUrl: string) => Promise<Prices>): Respond =>
    async ({ method, path }) => {
      const [, chainId, question] = /^\/networks\/(\d+)\/(suggestedGasFees|gasPrices)$/.exec(path) ?? [];
      if (method !== 'GET' || !question) return notFound;
      const prices = await readPrices(`${worldUrl}/control/chains/${chainId}`);
      return { body: question === 'gasPrices' ? toGasPrices(prices) : toSuggestedGasFees(prices) };
    };
  return {
    scenarios: {
      normal: answer(readPricesOfChain),
      empty: () => ({ status: 404, body: { error: 'Chain is not supported' } }),
      wrong: () => ({ body: { low: {}, medium: 7 } }),
      /** A hundred times the node's price, which the wallet rejects as wrong. In a real rush the base fee rises too. */
      rush: answer(async (chainUrl) => {
        const { baseFeeWei, tipWei } = await readPricesOfChain(chainUrl);
        return { baseFeeWei: baseFeeWei * 100n, tipWei: tipWei * 100n };
      }),
    },
  } satisfies Backend;
}

async function readPricesOfChain(chainUrl: string): Promise<Prices> {
  const block = (await rpc(chainUrl, 'eth_getBlockByNumber', ['latest', false])) as { baseFeePerGas?: string };
  return { baseFeeWei: BigInt(block.baseFeePerGas ?? '0x0'), tipWei: 1_000_000_000n };
}

const toMaximum = (level: Level, { baseFeeWei, tipWei }: Prices) =>
  (baseFeeWei * LEVELS[level].basePercent + tipWei * LEVELS[level].tipPercent) / 100n;

function toSuggestedGasFees(prices: Prices): object {
  const toLevel = (level: Level) => ({
    suggestedMaxPriorityFeePerGas: formatGwei((prices.tipWei * LEVELS[level].tipPercent) / 100n),
    suggestedMaxFeePerGas: formatGwei(toMaximum(level, prices)),
    minWaitTimeEstimate: LEVELS[level].minWaitTimeEstimate,
    maxWaitTimeEstimate: LEVELS[level].maxWaitTimeEstimate,
  });
  return {
    low: toLevel('low'),
    medium: toLevel('medium'),
    high: toLevel('high'),
    estimatedBaseFee: formatGwei(prices.baseFeeWei),
  };
}

function toGasPrices(prices: Prices): object {
  const toPrice = (level: Level) => formatGwei(toMaximum(level, prices));
  return { low: toPrice('low'), medium: toPrice('medium'), high: toPrice('high') };
}
