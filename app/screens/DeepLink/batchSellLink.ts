import { executeDeeplinkIntent, type LinkHandler } from '~/core/DeeplinkManager';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { selectBatchSellEnabled } from '~/selectors/featureFlagController';

const { BRIDGE } = RouteNames;

/** Opens the selection of tokens to sell together, or the swap screen if that feature is off. */
export const batchSellLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.batch_sell'),
  open() {
    const isOffered = selectBatchSellEnabled(ReduxService.store.getState());
    const params = { screen: isOffered ? BRIDGE.BATCH_SELL_TOKEN_SELECT : BRIDGE.BRIDGE_VIEW };
    return executeDeeplinkIntent({ target: { type: 'main-stack', routeName: BRIDGE.ROOT, params } });
  },
};
