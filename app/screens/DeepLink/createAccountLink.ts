import { isCaipChainId } from '@nembra/primitives';
import { goToBuy } from '~/components/UI/Ramp';
import type { LinkHandler } from '~/core/DeeplinkManager';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { selectAccountsWithNativeBalanceByChainId } from '~/selectors/multichain';
import { RAMPS_BUY_CUF_SURFACE } from '~/util/ramps';
import { getNativeSourceToken } from '~/util/swaps';
import { openLinkedSwap } from './swapLink';

/** Begins with a network, `create-account?chainId=eip155:8453`: swaps its coin, or buys it where the user has none. */
export const createAccountLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.create_account'),
  open({ params: { chainId } }) {
    if (!isCaipChainId(chainId)) return;
    const balances = selectAccountsWithNativeBalanceByChainId(ReduxService.store.getState(), { chainId });
    if (Object.values(balances).some(({ amount }) => Number(amount) > 0)) {
      return openLinkedSwap({ sourceToken: getNativeSourceToken(chainId) });
    }
    return goToBuy({ assetId: `${chainId}/slip44:.` }, { surface: RAMPS_BUY_CUF_SURFACE.DEEP_LINK });
  },
};
