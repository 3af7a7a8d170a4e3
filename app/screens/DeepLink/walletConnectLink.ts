import type { LinkHandler } from '~/core/DeeplinkManager';
import { connectWithWC } from '~/core/WalletConnect';
import { strings } from '~/locales/i18n';

/** Passes on a dapp's connection request, which the user answers in the connect sheet. */
export const walletConnectLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.wc'),
  asksAgain: true,
  async open({ url, params, origin, mayStillOpen }) {
    // A link without `uri` only brings the wallet to the front for a connected dapp's request, which may already be
    // visible.
    if (params.uri && !mayStillOpen()) return;
    await connectWithWC({ wcURL: params.uri || url, origin, params });
  },
};
