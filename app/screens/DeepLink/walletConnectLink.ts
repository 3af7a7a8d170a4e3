import type { LinkHandler } from '~/core/DeeplinkManager';
import { connectWithWC } from '~/core/WalletConnect';
import { strings } from '~/locales/i18n';

/** Leads to the request of a dapp, which the user answers in the connect sheet. */
export const walletConnectLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.wc'),
  asksAgain: true,
  async open({ url, params, origin, mayStillOpen }) {
    // One without a code only calls the wallet to a request of a dapp that is connected, which may be in sight already.
    if (params.uri && !mayStillOpen()) return;
    await connectWithWC({ wcURL: params.uri || url, origin, params });
  },
};
