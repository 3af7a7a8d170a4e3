import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { CreatePriceAlert } from './screens/CreatePriceAlert';
import { ManagePriceAlerts } from './screens/ManagePriceAlerts';

export const PRICE_ALERT_SCREENS: ScreenTable = {
  [RouteNames.MANAGE_PRICE_ALERTS]: { getComponent: () => ManagePriceAlerts },
  [RouteNames.CREATE_PRICE_ALERT]: { getComponent: () => CreatePriceAlert },
};
