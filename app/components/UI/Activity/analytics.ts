import { type ActivityItem, getLocalGroup } from '@nembra/activity-formatting';
import { getChainIdOfAsset, isNonEvmChainId } from '@nembra/primitives';
import { TransactionType } from '@nembra/transaction-controller';
import { MonetizedPrimitive } from '~/core/Analytics';
import { eventTracker } from '~/util/analytics';
import type { AnalyticsProperties } from '~/util/analytics/types';

export const ActivityScreenEntryPoint = {
  BottomNavClick: 'bottom_nav_click',
  WalletHomeHeader: 'wallet_home_header',
  Deeplink: 'deeplink',
} as const;

export const ActivityScreenInteractionType = { Navigation: 'navigation', FilteredTab: 'filtered_tab' } as const;

export const ActivityScreenTabName = {
  All: 'all',
  Transactions: 'transactions',
  BuySell: 'buy_sell',
  Perps: 'perps',
  Predictions: 'predictions',
  NembraCard: 'nembra_card',
} as const;

export const FilterLocation = { Activity: 'activity' } as const;
export const FilterType = { Network: 'network', Type: 'type', Perps: 'perps' } as const;

/** The screen from which a transaction's details were opened. */
export const TransactionDetailLocation = { Home: 'home', AssetDetails: 'asset_details' } as const;
export type TransactionDetailLocation = (typeof TransactionDetailLocation)[keyof typeof TransactionDetailLocation];

const ACTIVITY_SCREEN_EVENTS = { VIEWED: { category: 'Activity Screen Viewed' } };
export const ACTIVITY_DETAIL_EVENTS = { OPENED: { category: 'Activity Details Opened' } };
export const FILTER_EVENTS = { CLICKED: { category: 'Filter Clicked' } };

const PRIMITIVE_BY_TYPE: Partial<Record<TransactionType, MonetizedPrimitive>> = {
  [TransactionType.swap]: MonetizedPrimitive.Swaps,
  [TransactionType.swapApproval]: MonetizedPrimitive.Swaps,
  [TransactionType.swapAndSend]: MonetizedPrimitive.Swaps,
  [TransactionType.bridge]: MonetizedPrimitive.Swaps,
  [TransactionType.bridgeApproval]: MonetizedPrimitive.Swaps,
  [TransactionType.perpsDeposit]: MonetizedPrimitive.Perps,
  [TransactionType.perpsDepositAndOrder]: MonetizedPrimitive.Perps,
  [TransactionType.perpsWithdraw]: MonetizedPrimitive.Perps,
  [TransactionType.predictDeposit]: MonetizedPrimitive.Predict,
  [TransactionType.predictWithdraw]: MonetizedPrimitive.Predict,
  [TransactionType.predictClaim]: MonetizedPrimitive.Predict,
  [TransactionType.moneyAccountDeposit]: MonetizedPrimitive.MoneyAccount,
  [TransactionType.moneyAccountWithdraw]: MonetizedPrimitive.MoneyAccount,
};

export function getMonetizedPrimitive(type: TransactionType | undefined): MonetizedPrimitive | undefined {
  return type && PRIMITIVE_BY_TYPE[type];
}

export function trackActivityDetailsOpened(item: ActivityItem, location: TransactionDetailLocation): void {
  const isForeignTrade = isNonEvmChainId(item.chainId) && (item.type === 'swap' || item.type === 'bridge');
  const primitive = isForeignTrade
    ? MonetizedPrimitive.Swaps
    : getMonetizedPrimitive(getLocalGroup(item)?.initialTransaction.type);
  eventTracker.track(ACTIVITY_DETAIL_EVENTS.OPENED, {
    transaction_type: item.type,
    transaction_status: item.status,
    location,
    chain_id_source: item.chainId,
    chain_id_destination: getChainIdOfAsset(item.data.destinationToken?.assetId ?? '') || item.chainId,
    ...(primitive && { monetized_primitive: primitive }),
  });
}

export const trackActivityScreenViewed = (properties: AnalyticsProperties) =>
  eventTracker.track(ACTIVITY_SCREEN_EVENTS.VIEWED, properties);

const trackFilterClicked = (properties: AnalyticsProperties) => eventTracker.track(FILTER_EVENTS.CLICKED, properties);

export const useTrackFilterClicked = () => trackFilterClicked;
