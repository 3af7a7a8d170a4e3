import type { ProcessedNotification, TriggerType } from '@nembra/notification-services-controller';
import type { NotificationOf } from './types';

/** Type guard for notifications of the given kinds. A record stored without a kind never matches. */
export const isOfTypeNodeGuard =
  <Type extends TriggerType>(types: readonly Type[]) =>
  (notification: ProcessedNotification): notification is NotificationOf<Type> =>
    Boolean(notification.type) && (types as readonly TriggerType[]).includes(notification.type);
