import type { PredictSeries } from '@nembra/predict-controller';
import { StackActions, useNavigation } from '@react-navigation/native';
import { useMemo } from 'react';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import type { PredictEntryPoint } from '../entry/entryPoint';
import type { PredictBuySheetParams, PredictOrigin } from '../entry/previewSheet';

const { PREDICT } = RouteNames;

/** The first four parameters open the older feed, whichever venue is enabled. */
export type PredictMarketListParams = {
  feedId?: string;
  tab?: string;
  tabId?: string;
  query?: string;
  entryPoint?: PredictEntryPoint;
};

export type PredictFeedParams = { feedId: string; tabId?: string; filterId?: string; entryPoint?: PredictEntryPoint };

/** The title and the picture are shown until the market has loaded. */
export type PredictMarketDetailsParams = PredictOrigin & {
  marketId: string;
  providerId?: string;
  entryPoint?: PredictEntryPoint;
  title?: string;
  image?: string;
  series?: PredictSeries;
};

export type PredictNavigationOptions = {
  /** Replaces the current screen. */
  replace?: boolean;
  /** Set it on screens outside the stack of predictions. */
  throughRoot?: boolean;
};

/** Functions that open a market, or the sheet to bet on it, from any screen. */
export function usePredictNavigation() {
  const navigation = useNavigation<NavigationReference>();
  return useMemo(() => {
    const openWith =
      <Params extends object>(target: string) =>
      (params: Params, { replace, throughRoot }: PredictNavigationOptions = {}) => {
        if (replace) navigation.dispatch(StackActions.replace(target, params));
        else if (throughRoot) navigation.navigate(PREDICT.ROOT, { screen: target, params });
        else navigation.navigate(target as never, params as never);
      };
    return {
      navigateToBuyPreview: openWith<PredictBuySheetParams>(PREDICT.MODALS.BUY_PREVIEW),
      navigateToMarketDetails: openWith<PredictMarketDetailsParams>(PREDICT.MARKET_DETAILS),
    };
  }, [navigation]);
}
