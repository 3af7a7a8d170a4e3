/*
 * Turns a `predict` link into navigation. The feature flag and a navigation object are required
 * first; after that a well-formed market ID takes precedence over a category. Both targets pass
 * through the root, which picks the venue from the screen and its parameters.
 */
import { PredictEventValues } from '@nembra/predict-controller';
import type { LinkHandler } from '~/core/DeeplinkManager';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectPredictEnabledFlag } from '~/selectors/featureFlagController/predict';
import { showAlert } from '~/util/alert';
import { openInMain } from '~/util/navigation/openInMain';
import { isPredictTabKey } from '../feeds/tabs';

const { PREDICT } = RouteNames;
/**
 * Allows 1 to 20 digits and nothing else: `20001` opens a market, while `20001x` is ignored and
 * the link goes to the list.
 */
const MARKET_ID = /^\d{1,20}$/;
const entryPoint = PredictEventValues.ENTRY_POINT.DEEPLINK;

/** `predict?market=20001` opens a market, `predict?tab=crypto` a category, and anything else the start screen. */
export const predictLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.predict'),
  async open({ params: { market, tab } }) {
    const { navigation } = NavigationHolder;
    if (!selectPredictEnabledFlag(ReduxService.store.getState()) || !navigation) {
      showAlert({ title: strings('predict.link.title'), message: strings('predict.link.unavailable') });
    } else if (typeof market === 'string' && MARKET_ID.test(market)) {
      const params = { marketId: market, entryPoint };
      openInMain(navigation, { screen: PREDICT.ROOT, params: { screen: PREDICT.MARKET_DETAILS, params } });
    } else {
      // An unknown category is left out, because any `tab` that is set would lead to the older
      // feed.
      const params = { entryPoint, ...(isPredictTabKey(tab) && { tab }) };
      openInMain(navigation, { screen: PREDICT.ROOT, params: { screen: PREDICT.MARKET_LIST, params } });
    }
  },
};
