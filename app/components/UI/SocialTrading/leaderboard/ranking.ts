/*
 * Turns the back end's leaders into rows, ranks them and formats the figure shown for each. One
 * helper picks the figure for a metric, and both the ranking and the display use it, so the order
 * and the label rest on the same number.
 */
import { type Leader, nameOfTrader } from '@nembra/social-controllers';
import { formatPercent, formatSignedUsd } from '../utils/formatters';
import type { LeaderboardSort } from './filters';

export type TraderRowData = {
  profileId: string;
  address: string;
  username: string;
  imageUrl?: string;
  /** In dollars. */
  pnlValue?: number;
  percentageChange?: number;
  /** From 0 to 100. */
  winRatePercent?: number;
};
type Figures = Pick<TraderRowData, 'pnlValue' | 'percentageChange' | 'winRatePercent'>;
export type RankedTrader = TraderRowData & { rank: number };

/**
 * Null figures become undefined, while 0 stays 0. A winRate of 0.62 becomes 62.
 */
export const toTraderRow = ({
  profileId,
  address,
  username,
  imageUrl,
  pnl,
  roiPercent,
  winRate,
}: Leader): TraderRowData => ({
  profileId,
  address,
  username: nameOfTrader({ profileId, address, username }),
  imageUrl: imageUrl ?? undefined,
  pnlValue: pnl ?? undefined,
  percentageChange: roiPercent ?? undefined,
  winRatePercent: typeof winRate === 'number' ? winRate * 100 : undefined,
});

function readMetric({ percentageChange, pnlValue, winRatePercent }: Figures, metric: LeaderboardSort) {
  if (metric === 'roi') return percentageChange;
  return metric === 'winRate' ? winRatePercent : pnlValue;
}

/**
 * Sorts traders from the highest figure down, those without one last. Equal traders keep their order and get separate
 * ranks.
 */
export function rankTradersByMetric<Trader extends Figures>(
  traders: readonly Trader[],
  metric: LeaderboardSort,
): (Trader & { rank: number })[] {
  // Negative infinity stands for a missing figure. Two of these subtracted give NaN, which is why
  // the comparator tests for equality first. Figures 5, none and 8 come out as 8, 5, none with
  // ranks 1, 2, 3.
  const scoreOf = (trader: Trader) => readMetric(trader, metric) ?? Number.NEGATIVE_INFINITY;
  // Copied first, because sort works in place.
  return [...traders]
    .sort((left, right) => (scoreOf(left) === scoreOf(right) ? 0 : scoreOf(right) - scoreOf(left)))
    .map((trader, index) => ({ ...trader, rank: index + 1 }));
}

export function getTraderMetricDisplay(
  trader: Figures,
  metric: LeaderboardSort,
): { label: string; isPositive: boolean } {
  const value = readMetric(trader, metric);
  if (metric === 'winRate') {
    return { label: formatPercent(value, { showSign: false, decimals: 0 }), isPositive: (value ?? 0) > 0 };
  }
  const label = metric === 'roi' ? formatPercent(value) : formatSignedUsd(value);
  // Zero counts as positive here, but not for the win rate above; a missing figure never does.
  return { label, isPositive: value !== undefined && value >= 0 };
}

export const isTopRank = (rank: number): boolean => rank >= 1 && rank <= 3;
