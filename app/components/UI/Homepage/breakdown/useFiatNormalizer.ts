import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { selectConversionRateBySymbol, selectCurrentCurrency } from '~/selectors/currencyRateController';
import type { RootState } from '~/store/types';

/** For slices that are counted in dollars. Without a rate there is no answer: dollars must not pass for euros. */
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
