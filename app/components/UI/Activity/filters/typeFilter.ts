import type { ActivityKind } from '@nembra/activity-formatting';
import type { TextKey } from '~/locales/i18n';

export const ActivityTypeFilter = {
  All: 'all',
  Sent: 'sent',
  Received: 'received',
  Swaps: 'swaps',
  Approvals: 'approvals',
  Other: 'other',
} as const;
export type ActivityTypeFilter = (typeof ActivityTypeFilter)[keyof typeof ActivityTypeFilter];

export const ACTIVITY_TYPE_FILTER_LABEL_KEY: Record<ActivityTypeFilter, TextKey> = {
  all: 'activity.filters.all_types',
  sent: 'activity.filters.sent',
  received: 'activity.filters.received',
  swaps: 'activity.filters.swaps',
  approvals: 'activity.filters.approvals',
  other: 'activity.filters.other',
};

/** A kind without a line is found under "Other". */
const FILTER_BY_KIND: Partial<Record<ActivityKind, ActivityTypeFilter>> = {
  send: 'sent',
  receive: 'received',
  swap: 'swaps',
  bridge: 'swaps',
  wrap: 'swaps',
  unwrap: 'swaps',
  convert: 'swaps',
  claimKusdBonus: 'received',
  approveSpendingCap: 'approvals',
  increaseSpendingCap: 'approvals',
  revokeSpendingCap: 'approvals',
};

export function matchesTypeFilter(kind: ActivityKind, filter: ActivityTypeFilter): boolean {
  return filter === ActivityTypeFilter.All || filter === (FILTER_BY_KIND[kind] ?? ActivityTypeFilter.Other);
}

/** A link may name a filter that there is not. */
export function toTypeFilter(value: string | undefined): ActivityTypeFilter {
  return Object.values(ActivityTypeFilter).find((filter) => filter === value) ?? ActivityTypeFilter.All;
}
