/*
 * Leads from an account to one of two other screens: a web view of its block explorer page, or the
 * QR code of its address. Both functions take the caller's `navigate`, so they need no hooks of
 * their own. When no explorer or chain is found they don't navigate, and the caller isn't told.
 */
import { type InternalAccount, isEvmAccountType, toEvmCaipChainId } from '@nembra/primitives';
import { KestlyticsEvents, trackBlockExplorerLinkClicked } from '~/core/Analytics';
import { getMultichainBlockExplorer } from '~/core/Networks';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { createWebviewNavDetails } from '~/screens/WebPage';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import { getGlobalChainId } from '~/util/networks';
import { createShareAddressQRNavigationDetails } from '../addresses/navigationDetails';

type AddressAction = { account: InternalAccount; navigate: NavigationReference['navigate'] };

export function viewOnExplorer({ account, navigate }: AddressAction): void {
  const { createEventBuilder } = AnalyticsEventBuilder;
  const explorer = getMultichainBlockExplorer(account);
  if (explorer) {
    const { url, title, blockExplorerName } = explorer;
    const text = `${strings('drawer.view_in')} ${blockExplorerName}`;
    trackBlockExplorerLinkClicked((event) => analytics.trackEvent(event), createEventBuilder, {
      location: 'account_actions',
      text,
      url,
    });
    navigate(...createWebviewNavDetails({ url, title }));
  }
  // Stands outside the `if`, so it is sent even when no explorer was found, whereas the link event
  // above needs a URL to report.
  analytics.trackEvent(createEventBuilder(KestlyticsEvents.NAVIGATION_TAPS_VIEW_ETHERSCAN).build());
}

/** Shows the address as a QR code; for an EVM account, on the active network. */
export function shareAddress({ account, groupId, navigate }: AddressAction & { groupId: string }): void {
  // An EVM account follows the active network. Another account uses its first scope, and with an
  // empty `scopes` list nothing opens.
  const chainId = isEvmAccountType(account.type) ? toEvmCaipChainId(getGlobalChainId()) : account.scopes[0];
  if (chainId) navigate(...createShareAddressQRNavigationDetails({ groupId, chainId }));
}
