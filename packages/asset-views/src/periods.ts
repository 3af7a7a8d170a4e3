import type { BalanceChangePeriod } from './types';

/**
 * For each period, the field with the percent change in market records (`field`) and in rates of non-EVM chains
 * (`duration`).
 */
export const PERIODS: Readonly<
  Record<BalanceChangePeriod, { field: `pricePercentChange${BalanceChangePeriod}`; duration: string }>
> = {
  '1h': { field: 'pricePercentChange1h', duration: 'PT1H' },
  '1d': { field: 'pricePercentChange1d', duration: 'P1D' },
  '7d': { field: 'pricePercentChange7d', duration: 'P7D' },
  '14d': { field: 'pricePercentChange14d', duration: 'P14D' },
  '30d': { field: 'pricePercentChange30d', duration: 'P30D' },
  '200d': { field: 'pricePercentChange200d', duration: 'P200D' },
  '1y': { field: 'pricePercentChange1y', duration: 'P1Y' },
};
