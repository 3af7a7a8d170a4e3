import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { NotificationDetails } from './details/NotificationDetails';
import { NotificationsView } from './list/NotificationsView';

export const NOTIFICATION_SCREENS: ScreenTable = {
  [RouteNames.NOTIFICATIONS.VIEW]: { getComponent: () => NotificationsView },
  [RouteNames.NOTIFICATIONS.DETAILS]: { getComponent: () => NotificationDetails },
};
