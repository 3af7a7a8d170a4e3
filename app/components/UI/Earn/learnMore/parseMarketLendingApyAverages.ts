/*
 * Turns a market's averages into a record keyed by days: a sevenDay netSupplyRate of 3.2 becomes
 * an entry under 7 with apyAverage '3.2' and a translated label.
 */
import type { HistoricMarketApys } from '@nembra/earn-controller';
import { BigNumber } from 'bignumber.js';
import { strings, type TextKey } from '~/locales/i18n';

type Averages = HistoricMarketApys['averages'];

const PERIODS: Record<keyof Averages, { numDays: number; label: TextKey }> = {
  sevenDay: { numDays: 7, label: 'stake.one_week_average' },
  thirtyDay: { numDays: 30, label: 'stake.one_month_average' },
  ninetyDay: { numDays: 90, label: 'stake.three_month_average' },
};

/** Average rates of a lending market, by number of days. */
export function parseMarketLendingApyAverages(averages: Averages) {
  const known = Object.entries(averages).flatMap(([name, average]) => {
    const period = PERIODS[name as keyof Averages];
    // An unknown period name or a missing average gives an empty array, which flatMap drops.
    if (!period || !average) return [];
    const { numDays, label } = period;
    // Without arguments, toFixed writes a tiny rate in full rather than as 1e-7.
    const apyAverage = new BigNumber(average.netSupplyRate).toFixed();
    return [[numDays, { numDays, label: strings(label), apyAverage }] as const];
  });
  return Object.fromEntries(known);
}
