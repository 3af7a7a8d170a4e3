import type { LinkHandler } from '~/core/DeeplinkManager';
import { connectWithWC } from '~/core/WalletConnect';
import { strings } from '~/locales/i18n';

/** Leads to the request of a dapp, which the user answers in the connect sheet. */
export const walletConnectLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.wc'),
  asksAgain: true,
  async open({ params, origin, mayStillOpen }) {
    if (mayStillOpen()) await connectWithWC({ wcURL: params.uri, origin, params });
  },
};
