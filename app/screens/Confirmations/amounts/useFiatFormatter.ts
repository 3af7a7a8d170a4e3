/*
 * Gives components a fiat formatter, in the user's current currency unless another is passed.
 */
import type { BigNumber } from 'bignumber.js';
import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { formatFiat } from '~/util/amounts';

export function useFiatFormatter({ currency, fractionDigits }: { currency?: string; fractionDigits?: number } = {}) {
  const currentCurrency = useSelector(selectCurrentCurrency);
  const code = currency ?? currentCurrency;
  // The function keeps its identity until an option changes, so it can be a dependency.
  return useCallback((value: BigNumber) => formatFiat(value, code, fractionDigits), [code, fractionDigits]);
}
