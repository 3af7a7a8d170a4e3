import { type ActivityItem, getLocalGroup } from '@nembra/activity-formatting';
import { strings } from '~/locales/i18n';

/** A short title for the item's kind and status: "Sending", "Sent", "Not sent". */
export function resolveActivityListItemTitle(item: ActivityItem): string {
  const { type, status } = item;
  if (status === 'cancelled') return strings('transaction.canceled');
  if (status === 'pending' && getLocalGroup(item)?.hasCancelled) return strings('transaction.canceling');
  if (item.data.isRefund) return strings('activity.came_back');
  // The service reports neither the spender nor the amount, so the approval may have been revoked.
  const isCapUnknown = type === 'approveSpendingCap' && !item.data.to;
  if (isCapUnknown && status === 'success') return strings('activity.cap_changed');
  const title = strings(`activity.kinds.${type}.${status}`);
  const isAboutHolding = type === 'assetActivation' || type === 'assetDeactivation';
  return isAboutHolding && status !== 'failed' ? `${title} ${item.data.token?.symbol ?? ''}`.trimEnd() : title;
}
