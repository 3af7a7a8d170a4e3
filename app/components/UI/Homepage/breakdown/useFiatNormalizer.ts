import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { selectConversionRateBySymbol, selectCurrentCurrency } from '~/selectors/currencyRateController';
import type { RootState } from '~/store/types';

/**
 * Converts dollar amounts to the user's currency. Undefined without an exchange rate: dollars must not be shown as
 * euros.
 */
export function useFiatNormalizer(): { userCurrency: string; toUserCurrency(usdValue?: number): number | undefined } {
  const userCurrency = useSelector(selectCurrentCurrency);
  const rate = useSelector((state: RootState) => selectConversionRateBySymbol(state, 'usd'));
  return useMemo(
    () => ({
      userCurrency,
      toUserCurrency(usdValue = 0) {
        if (!Number.isFinite(usdValue)) return 0;
        if (userCurrency.toLowerCase() === 'usd') return usdValue;
        return Number.isFinite(rate) && rate > 0 ? usdValue * rate : undefined;
      },
    }),
    [userCurrency, rate],
  );
}
