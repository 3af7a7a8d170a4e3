import type { NotificationStatus } from '~/constants/notifications';
import { strings } from '~/locales/i18n';

export type TitleValues = { /** Decimal text. */ nonce?: string; amount?: string; assetType?: string };

/** What a notification of a status says when its caller gives it no title. */
export function getTitle(status: NotificationStatus, { nonce, amount = '', assetType = '' }: TitleValues = {}) {
  const number = Number.parseInt(nonce ?? '', 10);
  const hasNonce = number >= 0;
  switch (status) {
    case 'success':
      return hasNonce
        ? strings('notifications.success_title', { nonce: number })
        : strings('notifications.success_title', { nonce: '' }).replace(' # ', ' ').trim();
    case 'speedup':
      return hasNonce
        ? strings('notifications.speedup_title', { nonce: number })
        : strings('notifications.speedup_title', { nonce: '' }).replace(' #', '').trim();
    case 'received':
      return strings('notifications.received_title', { amount, assetType });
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
