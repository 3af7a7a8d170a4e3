import { CandlePeriod, DEFAULT_CANDLE_PERIOD } from '@nembra/perps-controller';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';

export const selectPerpsChartPreferences = createSelector(
  [({ settings }: RootState) => settings.perpsChartPreferences],
  (preferences) => ({ preferredCandlePeriod: preferences?.preferredCandlePeriod ?? DEFAULT_CANDLE_PERIOD }),
);

/** The user's candle period. If the stored one no longer exists, the default is used. */
export const selectPerpsChartPreferredCandlePeriod = (state: RootState): CandlePeriod => {
  const { preferredCandlePeriod } = selectPerpsChartPreferences(state);
  return Object.values(CandlePeriod).find((period) => period === preferredCandlePeriod) ?? DEFAULT_CANDLE_PERIOD;
};
