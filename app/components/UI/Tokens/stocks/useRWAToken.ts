import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { selectRWAEnabledFlag } from '~/selectors/featureFlagController/rwa';
import type { RwaData } from '~/util/assets';
import { isMarketOpen } from './isMarketOpen';

type Token = { rwaData?: RwaData };

export function useRWAToken() {
  const isEnabled = Boolean(useSelector(selectRWAEnabledFlag));
  return useMemo(
    () => ({
      isStockToken: (token?: Token) => isEnabled && token?.rwaData?.instrumentType === 'stock',
      isTokenTradingOpen: (token?: Token) => !isEnabled || !token?.rwaData || isMarketOpen(token.rwaData),
    }),
    [isEnabled],
  );
}
