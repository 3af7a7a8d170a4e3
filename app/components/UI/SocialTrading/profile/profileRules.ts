/*
 * Turns a trader's figures into display texts and puts the positions of a tab in order. The tab
 * and the chosen sort pick one scoring function from a table, and sorting compares only the
 * numbers it returns. Stepping to the next sort uses the cycle of the same tab, so a sort offered
 * there needs a score in the table too.
 */
import type { Position, TraderProfile } from '@nembra/social-controllers';
import { EM_DASH, formatPercent, formatSignedFullUsdNoDecimals } from '../utils/formatters';
import { tradeTimestampToMs } from '../utils/positions';

/** A trader's results of the last seven days, as texts. */
export function getTraderHeadlineStatsDisplay({ pnl7d, winRate7d }: Pick<TraderProfile, 'pnl7d' | 'winRate7d'>) {
  // Tests the type, not truthiness, so that a result of exactly 0 counts as a figure and as
  // positive. A win rate of 0 does not count as positive.
  const hasPnl = typeof pnl7d === 'number';
  return {
    winRate:
      typeof winRate7d === 'number'
        ? formatPercent(winRate7d * 100, { showSign: false, decimals: 0, fallback: EM_DASH })
        : EM_DASH,
    isWinRatePositive: (winRate7d ?? 0) > 0,
    pnl: formatSignedFullUsdNoDecimals(pnl7d),
    hasPnl,
    isPnlPositive: hasPnl && pnl7d >= 0,
  };
}

export type PositionTab = 'open' | 'closed';
export const OPEN_SORT_CYCLE = ['value', 'pnl', 'recent'] as const;
export const CLOSED_SORT_CYCLE = ['value', 'pnl', 'recent'] as const;
export type PositionSort = (typeof OPEN_SORT_CYCLE)[number];

const SCORES: Record<PositionTab, Record<PositionSort, (position: Position) => number>> = {
  open: {
    value: ({ currentValueUSD }) => currentValueUSD ?? 0,
    pnl: ({ pnlPercent }) => pnlPercent ?? 0,
    recent: ({ lastTradeAt }) => tradeTimestampToMs(lastTradeAt ?? 0),
  },
  closed: {
    value: ({ realizedPnl }) => realizedPnl,
    // With nothing bought there is no base for a percentage, so the score is 0 and not Infinity. A
    // profit of 20 on 100 bought scores 20.
    pnl: ({ realizedPnl, boughtUsd }) => (boughtUsd > 0 ? (realizedPnl / boughtUsd) * 100 : 0),
    recent: ({ lastTradeAt }) => tradeTimestampToMs(lastTradeAt ?? 0),
  },
};

/** Sorts positions from the highest figure down; equal ones keep their order. */
export function sortPositions(positions: readonly Position[], sort: PositionSort, tab: PositionTab): Position[] {
  // A sort that the table lacks at run time falls back to the tab's value score.
  const scoreOf = SCORES[tab][sort] ?? SCORES[tab].value;
  // Array sort works in place, so it gets a copy and the caller's list stays as it was.
  return [...positions].sort((left, right) => scoreOf(right) - scoreOf(left));
}

export const getNextSort = (sort: PositionSort, tab: PositionTab): PositionSort => {
  const cycle = tab === 'open' ? OPEN_SORT_CYCLE : CLOSED_SORT_CYCLE;
  // The remainder wraps the end to the start: 'recent' has index 2, and 3 % 3 is 0, which is
  // 'value'. A sort not in the cycle has index -1 and also leads to 'value'.
  return cycle[(cycle.indexOf(sort) + 1) % cycle.length] as PositionSort;
};
