import { BuildConstants } from '~/constants/BuildConstants';
import { handleDeeplink, isInternalDeepLink, SharedDeeplinkManager } from '~/core/DeeplinkManager';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { selectPreferences } from '~/selectors/preferencesController';
import { showAlert } from '~/util/alert';
import {
  allowLinkOpen,
  getAlertMessage,
  getHost,
  isDisallowedExplicitPort,
  protocolAllowList,
  readSiteAddress,
  trustedProtocolToDeeplink,
} from '~/util/browser';
import { isEnsName } from '~/util/ens';
import { AppLogger } from '~/util/logger';
import { isCovered } from '~/util/navigation/isCovered';
import { getURLProtocol } from '~/util/urls';
import { isVornDistribution } from '~/util/vorn/distribution';
import { isKnownPhishingSite } from './isKnownPhishingSite';

export type NavigationHost = {
  /** Whether the user can see the page. A hidden page may only open other web pages. */
  isInFront(): boolean;
  /** Whether the address leads to IPFS content. */
  isIpfsPage(url: string): boolean;
  showIpfsBanner(): void;
  /** Opens the page named in one of the wallet's links. */
  openPage(url: string): void;
  warnOfPhishing(url: string): void;
};

/** Whether a tab's web view may load an address. Links to the wallet or to other apps are handled here instead. */
export function decideNavigation({ url }: { url: string }, host: NavigationHost): boolean {
  // While the wallet is locked, pages do not change.
  if (!EngineHolder.isUnlocked) return false;
  if (isDisallowedExplicitPort(url)) {
    AppLogger.log(`Skipping navigation with explicit non-default port: ${getHost(url)}`);
    return false;
  }
  if (!selectPreferences(ReduxService.store.getState()).isIpfsGatewayEnabled && host.isIpfsPage(url)) {
    host.showIpfsBanner();
    return false;
  }
  const protocol = `${getURLProtocol(url)}:`;
  const isInternal = isInternalDeepLink(url);
  if ((isInternal || !protocolAllowList.includes(protocol)) && !host.isInFront()) return false;
  if (isInternal && isCovered()) {
    // The link's dialog would cover a confirmation, and its screen would close it, so the link waits until that has
    // ended.
    handleDeeplink(url, BuildConstants.DEEPLINKS.ORIGIN_IN_APP_BROWSER);
    return false;
  }
  if (isInternal) {
    const browserCallBack = (page: string) => page && host.openPage(page);
    SharedDeeplinkManager.parse(url, {
      origin: BuildConstants.DEEPLINKS.ORIGIN_IN_APP_BROWSER,
      browserCallBack,
    }).catch((error) => AppLogger.error(error, 'BrowserTab: Failed to handle internal deeplink in browser'));
    return false;
  }
  if (trustedProtocolToDeeplink.includes(protocol)) {
    allowLinkOpen(url);
    return false;
  }
  if (protocolAllowList.includes(protocol)) {
    // Such a name has no web server, so it must be resolved first.
    if (isEnsName(readSiteAddress(url)?.hostname ?? '')) {
      host.openPage(url);
      return false;
    }
    if (!isKnownPhishingSite(url)) return true;
    host.warnOfPhishing(url);
    return false;
  }
  AppLogger.log(`Protocol not allowed ${protocol}`);
  if (!isVornDistribution()) askToOpenOutside(url, protocol);
  return false;
}

function askToOpenOutside(url: string, protocol: string): void {
  showAlert({
    title: strings('browser.protocol_alert_title'),
    message: getAlertMessage(protocol, strings),
    buttons: [
      { text: strings('browser.protocol_alert_options.ignore'), style: 'cancel' },
      { text: strings('browser.protocol_alert_options.allow'), onPress: () => allowLinkOpen(url) },
    ],
  });
}
