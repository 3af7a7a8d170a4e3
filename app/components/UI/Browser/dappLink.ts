import type { LinkHandler } from '~/core/DeeplinkManager';
import { strings } from '~/locales/i18n';
import { showAlert } from '~/util/alert';
import { toSecurePageUrl } from '~/util/browser';
import { openInBrowser } from '~/util/navigation/openInBrowser';

/** Opens the page whose address follows the action: `dapp/app.example/swap?to=…`. */
export const dappLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.dapp'),
  open({ url, browserCallBack }) {
    const address = url.replace(/^https?:\/+[^/]+\/+[^/]+\/*/i, '');
    // Some apps reduce the two slashes of a link to one.
    const page = toSecurePageUrl(address.replace(/^(https?):\/+/i, '$1://'));
    if (!page) return showAlert({ title: strings('webview_error.refused_title') });
    if (browserCallBack) return browserCallBack(page);
    return openInBrowser(page, { linkType: 'dapp-deeplink-url' });
  },
};
