import { executeDeeplinkIntent, type LinkHandler } from '~/core/DeeplinkManager';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';

/** Handles links that open the list of NFTs. */
export const nftLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.nft'),
  open: () => executeDeeplinkIntent({ target: { type: 'main-stack', routeName: RouteNames.WALLET.NFTS_FULL_VIEW } }),
};
