import type { ProcessedNotification, TriggerType } from '@nembra/notification-services-controller';
import type { NotificationOf } from './types';

/** A test for notifications of some kinds. One that was stored without a kind is of none. */
export const isOfTypeNodeGuard =
  <Type extends TriggerType>(types: readonly Type[]) =>
  (notification: ProcessedNotification): notification is NotificationOf<Type> =>
    Boolean(notification.type) && (types as readonly TriggerType[]).includes(notification.type);
