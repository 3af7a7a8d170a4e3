import { BigNumber } from 'bignumber.js';
import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { selectConversionRateBySymbol, selectCurrentCurrency } from '~/selectors/currencyRateController';
import type { RootState } from '~/store/types';
import { formatFiat } from '~/util/amounts';

/**
 * Returns a function that formats a dollar amount in the user's currency. Undefined for an invalid amount, or without
 * an exchange rate.
 */
export function useVornFiat(): (dollars: string | undefined) => string | undefined {
  const currency = useSelector(selectCurrentCurrency);
  const rate = useSelector((state: RootState) => selectConversionRateBySymbol(state, 'usd'));
  return useCallback(
    (dollars) => {
      const value = new BigNumber(dollars || Number.NaN).times(rate);
      return rate > 0 && value.isFinite() ? formatFiat(value, currency, 2) : undefined;
    },
    [currency, rate],
  );
}
