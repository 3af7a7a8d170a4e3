import { PREDICT_BALANCE_CHAIN_ID } from '@nembra/predict-controller';
import { useEffect, useMemo, useState } from 'react';
import { useSelector } from 'react-redux';
import { type BalanceBreakdownSlice, useFiatNormalizer } from '~/components/UI/Homepage';
import { selectPredictEnabledFlag } from '~/selectors/featureFlagController/predict';
import { selectNetworkConfigurationByChainId } from '~/selectors/networkController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { whenIdle } from '~/util/whenIdle';
import { usePredictPortfolio } from '../portfolio/usePredictPortfolio';

/**
 * The money at the venue, as a part of the wallet's total. Hidden while it is zero or unknown, so that the home screen
 * never waits for the venue.
 */
export function usePredictSlice(): BalanceBreakdownSlice {
  const isEnabled = useSelector(selectPredictEnabledFlag);
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  // Every user who has bet has this network; for others, the home screen must not add it.
  const hasNetwork = useSelector(
    (state: RootState) => selectNetworkConfigurationByChainId(state, PREDICT_BALANCE_CHAIN_ID) !== undefined,
  );
  const [isIdle, setIdle] = useState(false);
  useEffect(() => whenIdle(() => setIdle(true)), []);
  const { portfolioValue = 0 } = usePredictPortfolio({ enabled: isEnabled && mayAsk && hasNetwork && isIdle });
  const { toUserCurrency } = useFiatNormalizer();
  return useMemo(() => {
    const value = toUserCurrency(portfolioValue);
    return {
      key: 'predict',
      isVisible: isEnabled && portfolioValue > 0,
      status: !isEnabled ? 'ineligible' : value === undefined ? 'error' : 'ready',
      valueFiat: isEnabled ? (value ?? 0) : 0,
    };
  }, [isEnabled, portfolioValue, toUserCurrency]);
}
