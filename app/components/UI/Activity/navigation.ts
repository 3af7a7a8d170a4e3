import { type ActivityItem, getLocalGroup } from '@nembra/activity-formatting';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames, type RouteParams } from '~/navigation/routes';
import { openInMain } from '~/util/navigation/openInMain';
import type { ActivityTypeFilter, PerpsActivityFilter } from './filters/typeFilter';
import { stashPreloadedActivityItem } from './source/preloadedItems';

const { ACTIVITY_DETAILS, HOME_TABS, TRANSACTIONS_VIEW } = RouteNames;

export type ActivityDetailsParams = RouteParams[typeof RouteNames.ACTIVITY_DETAILS];

/** Opens the activity and, on top, the details of one of the wallet's transactions. Works from any signed-in screen. */
export function navigateToTransactionDetails(
  navigation: Pick<NavigationReference, 'navigate'>,
  {
    transactionId,
    chainId,
    initialTypeFilter,
    initialPerpsFilter,
  }: {
    transactionId?: string;
    chainId?: string;
    initialTypeFilter?: ActivityTypeFilter;
    initialPerpsFilter?: PerpsActivityFilter;
  } = {},
): void {
  const params = initialTypeFilter
    ? { screen: TRANSACTIONS_VIEW, params: { initialTypeFilter, initialPerpsFilter } }
    : undefined;
  openInMain(navigation, { screen: HOME_TABS, pop: true, params: { screen: TRANSACTIONS_VIEW, params } });
  if (transactionId)
    openInMain(navigation, { screen: ACTIVITY_DETAILS, params: { chainId, txIdentifier: transactionId } });
}

/** Null for an item without a hash or an id. */
export function getActivityDetailsRoute(item: ActivityItem): ActivityDetailsParams | null {
  const group = getLocalGroup(item);
  const txIdentifier = item.id ?? group?.primaryTransaction.id ?? item.hash;
  if (!txIdentifier) return null;
  return { chainId: item.chainId, txIdentifier, ...(group && { preloadKey: stashPreloadedActivityItem(item) }) };
}
