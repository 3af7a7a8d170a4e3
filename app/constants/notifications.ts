/** What a toast can say of a transaction. */
export const NotificationTransactionTypes = {
  pending: 'pending',
  pending_deposit: 'pending_deposit',
  pending_withdrawal: 'pending_withdrawal',
  success: 'success',
  speedup: 'speedup',
  success_withdrawal: 'success_withdrawal',
  success_deposit: 'success_deposit',
  error: 'error',
  cancelled: 'cancelled',
  received: 'received',
  received_payment: 'received_payment',
} as const;

export type TransactionNotificationStatus = keyof typeof NotificationTransactionTypes;

export type NotificationStatus =
  | TransactionNotificationStatus
  | 'eth_received'
  | 'import_success'
  | 'simple_notification'
  | 'simple_notification_rejected';

/** The origin that the card puts on its transactions. It reports them itself. */
export const QXM_CARD = 'Nembra Card';
