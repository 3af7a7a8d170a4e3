import type { NotificationStatus } from '~/constants/notifications';
import { strings } from '~/locales/i18n';

export type TitleValues = { amount?: string; assetType?: string };

/** Default title of a notification for each status. */
export function getTitle(status: NotificationStatus, { amount = '', assetType = '' }: TitleValues = {}) {
  switch (status) {
    case 'received':
      return strings('notifications.received_title', { amount, assetType });
    case 'success':
    case 'speedup':
    case 'pending':
    case 'pending_deposit':
    case 'pending_withdrawal':
    case 'success_deposit':
    case 'success_withdrawal':
    case 'received_payment':
    case 'cancelled':
    case 'error':
      return strings(`notifications.${status}_title`);
    default:
      return undefined;
  }
}
