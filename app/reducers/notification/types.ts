import type { Hex } from '@nembra/primitives';
import type { NotificationStatus, TransactionNotificationStatus } from '~/constants/notifications';

type Queued = {
  /** A later notification with the same id takes the place of this one. */
  id: string;
  /** False once it has been told to leave. */
  isVisible: boolean;
  /** Milliseconds that it stays. */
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
    /** It sends coins or tokens, and does nothing else. */
    isPayment?: boolean;
    /** Where the user has asked to cancel it. */
    cancel?: 'sent' | 'too-late';
    /** No node has said that it has it. */
    isUnacknowledged?: boolean;
  };
};

export type InAppNotification = SimpleNotification | TransactionNotification;

export type NotificationState = {
  /** The first is on the screen, the others wait. */
  notifications: InAppNotification[];
  /** As the phone has said last. */
  deviceNotificationEnabled?: boolean;
};
