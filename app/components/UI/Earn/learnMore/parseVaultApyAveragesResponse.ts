/*
 * Turns the vault's averages into a record keyed by days, so oneWeek lands under 7 and oneYear
 * under 365; the label stays a text key for the caller to translate.
 */
import type { VaultApyAverages } from '@nembra/earn-controller';
import type { TextKey } from '~/locales/i18n';

export type ApyAverage = { apyAverage: string; numDays: number; label: TextKey };

const PERIODS: Record<keyof VaultApyAverages, { numDays: number; label: TextKey }> = {
  oneDay: { numDays: 1, label: 'stake.today' },
  oneWeek: { numDays: 7, label: 'stake.one_week_average' },
  oneMonth: { numDays: 30, label: 'stake.one_month_average' },
  threeMonths: { numDays: 90, label: 'stake.three_month_average' },
  sixMonths: { numDays: 180, label: 'stake.six_month_average' },
  oneYear: { numDays: 365, label: 'stake.one_year_average' },
};

/** Average rates of the vault, by number of days. */
export function parseVaultApyAveragesResponse(averages: VaultApyAverages): Record<number, ApyAverage> {
  const entries = Object.entries(PERIODS) as [keyof VaultApyAverages, (typeof PERIODS)['oneDay']][];
  // Walks PERIODS rather than the response, so all six keys are present and other names in the
  // response are ignored.
  return Object.fromEntries(
    entries.map(([name, period]) => [period.numDays, { apyAverage: averages[name], ...period }]),
  );
}
