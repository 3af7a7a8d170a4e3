import { type ActivityItem, type ActivityKind, isPerpsOrderKind } from '@nembra/activity-formatting';
import type { TextKey } from '~/locales/i18n';

export const ActivityTypeFilter = {
  All: 'all',
  Sent: 'sent',
  Received: 'received',
  Swaps: 'swaps',
  BuySell: 'buy_sell',
  Perps: 'perps',
  Predictions: 'predictions',
  Approvals: 'approvals',
  Other: 'other',
} as const;
export type ActivityTypeFilter = (typeof ActivityTypeFilter)[keyof typeof ActivityTypeFilter];

export const ACTIVITY_TYPE_FILTER_LABEL_KEY: Record<ActivityTypeFilter, TextKey> = {
  all: 'activity.filters.all_types',
  sent: 'activity.filters.sent',
  received: 'activity.filters.received',
  swaps: 'activity.filters.swaps',
  buy_sell: 'activity.filters.buy_sell',
  perps: 'activity.filters.perps',
  predictions: 'activity.filters.predictions',
  approvals: 'activity.filters.approvals',
  other: 'activity.filters.other',
};

export const PerpsActivityFilter = {
  All: 'all',
  Trades: 'trades',
  Orders: 'orders',
  Funding: 'funding',
  Deposits: 'deposits',
} as const;
export type PerpsActivityFilter = (typeof PerpsActivityFilter)[keyof typeof PerpsActivityFilter];

export const PERPS_ACTIVITY_FILTER_LABEL_KEY: Record<PerpsActivityFilter, TextKey> = {
  all: 'activity.filters.perps_all',
  trades: 'activity.filters.perps_trades',
  orders: 'activity.filters.perps_orders',
  funding: 'activity.filters.perps_funding',
  deposits: 'activity.filters.perps_deposits',
};

/** Kinds without an entry are listed under "Other". */
const FILTER_BY_KIND: Partial<Record<ActivityKind, ActivityTypeFilter>> = {
  send: 'sent',
  receive: 'received',
  swap: 'swaps',
  bridge: 'swaps',
  wrap: 'swaps',
  unwrap: 'swaps',
  convert: 'swaps',
  buy: 'buy_sell',
  sell: 'buy_sell',
  perpsAddFunds: 'perps',
  perpsWithdrawFunds: 'perps',
  perpsFunding: 'perps',
  predictionsAddFunds: 'predictions',
  predictionsWithdrawFunds: 'predictions',
  predictionPlaced: 'predictions',
  predictionCashedOut: 'predictions',
  predictionClaimWinnings: 'predictions',
  approveSpendingCap: 'approvals',
  increaseSpendingCap: 'approvals',
  revokeSpendingCap: 'approvals',
};

const PERPS_FILTER_BY_RECORD = { trade: 'trades', order: 'orders', funding: 'funding' } as const;

type Choice = { type: ActivityTypeFilter; perps: PerpsActivityFilter };

export function matchesTypeFilter({ raw, type: kind }: ActivityItem, { type, perps }: Choice): boolean {
  const perpsFilter = raw?.type === 'perpsTransaction' ? PERPS_FILTER_BY_RECORD[raw.data.type] : 'deposits';
  // Every perps trade has an order, and funding is paid hourly, so "All" leaves out both.
  if (type === ActivityTypeFilter.All) return perpsFilter === 'trades' || perpsFilter === 'deposits';
  const own = isPerpsOrderKind(kind) ? ActivityTypeFilter.Perps : (FILTER_BY_KIND[kind] ?? ActivityTypeFilter.Other);
  if (own !== type) return false;
  return type !== ActivityTypeFilter.Perps || perps === PerpsActivityFilter.All || perps === perpsFilter;
}

/** A link may contain an unknown filter. */
export function toTypeFilter(value: string | undefined): ActivityTypeFilter {
  return Object.values(ActivityTypeFilter).find((filter) => filter === value) ?? ActivityTypeFilter.All;
}

export function toPerpsFilter(value: string | undefined): PerpsActivityFilter {
  return Object.values(PerpsActivityFilter).find((filter) => filter === value) ?? PerpsActivityFilter.All;
}
