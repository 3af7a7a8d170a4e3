import { createPerpOrderNotification } from '@nembra/notification-services-controller';
import type { PerpsPlacedOrder } from '@nembra/perps-controller';
import { getOptionalBearerToken } from '@nembra/profile-sync-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { buildSettings } from '~/platform/build-settings';
import { getPerpsAddress } from './getPerpsAccount';

/**
 * Registers an order for push notifications if the user has enabled them, so that its result is reported while the app
 * is closed.
 */
export async function notifyOfOrder(order: PerpsPlacedOrder): Promise<void> {
  const { AuthenticationController, NotificationServicesController } = EngineHolder.context;
  const address = getPerpsAddress();
  if (!NotificationServicesController.state.isNotificationServicesEnabled || !address) return;
  const token = await getOptionalBearerToken(() => AuthenticationController.getBearerToken());
  if (!token) return;
  await createPerpOrderNotification(token, { address, ...order }, { url: buildSettings.notificationsUrl });
}
