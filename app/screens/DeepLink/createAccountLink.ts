import { isCaipChainId, NATIVE_ASSETS } from '@nembra/primitives';
import { openSwaps } from '~/components/UI/Bridge';
import { goToBuy } from '~/components/UI/Ramp';
import { executeDeeplinkIntent, type LinkHandler } from '~/core/DeeplinkManager';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { selectAccountsWithNativeBalanceByChainId } from '~/selectors/multichain';
import { getNativeSourceToken, SwapBridgeNavigationLocation } from '~/util/swaps';

/** Leads to a first use of a chain, `create-account?chainId=eip155:8453`: a trade with its coins, or a purchase of them. */
export const createAccountLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.chain'),
  open({ params: { chainId } }) {
    if (!isCaipChainId(chainId)) return;
    const asset = NATIVE_ASSETS[chainId];
    const state = ReduxService.store.getState();
    const balances = Object.values(selectAccountsWithNativeBalanceByChainId(state, { chainId }));
    if (!asset || !balances.some(({ amount }) => Number(amount) > 0)) return goToBuy({ assetId: asset?.assetId });
    openSwaps(
      (routeName, params) =>
        void executeDeeplinkIntent({ target: { type: 'main-stack', routeName, params: params as object } }),
      state,
      {
        location: SwapBridgeNavigationLocation.MainView,
        sourcePage: 'deeplink',
        sourceToken: getNativeSourceToken(chainId),
      },
    );
  },
};
