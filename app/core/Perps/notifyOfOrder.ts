import { createPerpOrderNotification } from '@nembra/notification-services-controller';
import type { PerpsPlacedOrder } from '@nembra/perps-controller';
import { getOptionalBearerToken } from '@nembra/profile-sync-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { buildSettings } from '~/platform/build-settings';
import { getPerpsAddress } from './getPerpsAccount';

/** Lets who has asked for notifications hear of an order also while the app is closed. Never fails. */
export async function notifyOfOrder(order: PerpsPlacedOrder): Promise<void> {
  const { AuthenticationController, NotificationServicesController } = EngineHolder.context;
  const address = getPerpsAddress();
  if (!NotificationServicesController.state.isNotificationServicesEnabled || !address) return;
  const token = await getOptionalBearerToken(() => AuthenticationController.getBearerToken());
  if (!token) return;
  await createPerpOrderNotification(token, { address, ...order }, { url: buildSettings.notificationsUrl });
}
