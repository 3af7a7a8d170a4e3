import { setContentPreviewToken } from '~/actions/notificationServices';
import { type RouteName, RouteNames } from '~/navigation/routes';
import { isVornDistribution } from '~/util/vorn/distribution';
import { executeDeeplinkIntent } from '../executeDeeplinkIntent';
import { readQuery } from './readQuery';

const { ECOSYSTEM, TRANSACTIONS_VIEW, VORN_SWAP, WALLET, WALLET_VIEW } = RouteNames;

/** The tabs beside the home that a link can name, as in `home?tab=trade`. */
const TABS = new Map<string | null, { routeName: RouteName; isOffered?: () => boolean }>([
  ['activity', { routeName: TRANSACTIONS_VIEW }],
  ['ecosystem', { routeName: ECOSYSTEM, isOffered: isVornDistribution }],
  ['trade', { routeName: VORN_SWAP, isOffered: isVornDistribution }],
]);

/** The home screen opens the network picker itself once it is there. */
export function navigateToHomeUrl({ homePath }: { homePath?: string }): Promise<void> {
  const query = readQuery(homePath);
  // Editors preview the home screen's slides with such a link.
  setContentPreviewToken(query.get('previewToken'));
  const tab = TABS.get(query.get('tab'));
  if (tab && tab.isOffered?.() !== false) {
    return executeDeeplinkIntent({ target: { type: 'home-tab', routeName: tab.routeName } });
  }
  const openNetworkSelector = query.get('openNetworkSelector')?.toLowerCase() === 'true';
  const home = { screen: WALLET_VIEW, params: openNetworkSelector ? { openNetworkSelector } : undefined };
  return executeDeeplinkIntent({
    target: { type: 'home-tab', routeName: WALLET.HOME, params: { screen: WALLET.TAB_STACK_FLOW, params: home } },
  });
}
