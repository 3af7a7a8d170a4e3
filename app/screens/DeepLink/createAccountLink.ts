import { isCaipChainId, NATIVE_ASSETS } from '@nembra/primitives';
import { goToBuy } from '~/components/UI/Ramp';
import type { LinkHandler } from '~/core/DeeplinkManager';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { selectAccountsWithNativeBalanceByChainId } from '~/selectors/multichain';
import { getNativeSourceToken } from '~/util/swaps';
import { openLinkedSwap } from './swapLink';

/**
 * Opens the first step on a chain (`create-account?chainId=eip155:8453`): a trade if the user has its coins, otherwise
 * a purchase.
 */
export const createAccountLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.chain'),
  open({ params: { chainId }, mayStillOpen }) {
    if (!isCaipChainId(chainId)) return;
    const asset = NATIVE_ASSETS[chainId];
    const balances = selectAccountsWithNativeBalanceByChainId(ReduxService.store.getState(), { chainId });
    const hasCoins = Object.values(balances).some(({ amount }) => Number(amount) > 0);
    if (!asset || !hasCoins) return goToBuy({ assetId: asset?.assetId }, { mayStillOpen });
    openLinkedSwap({ sourceToken: getNativeSourceToken(chainId) });
  },
};
