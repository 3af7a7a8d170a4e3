import type { Hex } from '@nembra/primitives';
import type { NotificationStatus, TransactionNotificationStatus } from '~/constants/notifications';

type Queued = {
  /** A new notification with the same id replaces the old one. */
  id: string;
  /** False while it is being hidden. */
  isVisible: boolean;
  /** The time in milliseconds after which it is hidden. */
  autodismiss?: number;
};

export type SimpleNotification = Queued & {
  type: 'simple';
  status: NotificationStatus;
  title: string;
  description?: string;
};

export type TransactionNotification = Queued & {
  type: 'transaction';
  status: TransactionNotificationStatus;
  transaction: {
    id: string;
    chainId: Hex;
    /** True if it only sends coins or tokens. */
    isPayment?: boolean;
    /** Set if the user has asked to cancel the transaction. */
    cancel?: 'sent' | 'too-late';
    /** True if no node has confirmed that it has received the transaction. */
    isUnacknowledged?: boolean;
  };
};

export type InAppNotification = SimpleNotification | TransactionNotification;

export type NotificationState = {
  /** The first one is shown, the others wait. */
  notifications: InAppNotification[];
  /** The phone's last known permission for notifications. */
  deviceNotificationEnabled?: boolean;
};
