import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { DepositOrderDetails } from './details/DepositOrderDetails';
import { ProcessingInfoModal } from './details/ProcessingInfoModal';
import { RampOrderDetailsScreen } from './details/RampOrderDetailsScreen';
import { RampsOrderDetails } from './details/RampsOrderDetails';
import { OrdersList } from './list/OrdersList';
import { RampSendScreen } from './sale/RampSendScreen';

const { DEPOSIT, RAMP, SHEET } = RouteNames;

export const RAMP_ORDER_SCREENS: ScreenTable = {
  [RAMP.ORDERS_LIST]: { getComponent: () => OrdersList },
  [RAMP.ORDER_DETAILS]: { getComponent: () => RampOrderDetailsScreen },
  [RAMP.RAMPS_ORDER_DETAILS]: { getComponent: () => RampsOrderDetails },
  [DEPOSIT.ORDER_DETAILS]: { getComponent: () => DepositOrderDetails },
  [RAMP.SEND_TRANSACTION]: { getComponent: () => RampSendScreen },
};

export const RAMP_ORDER_SHEETS: ScreenTable = {
  [SHEET.RAMPS_PROCESSING_INFO]: { getComponent: () => ProcessingInfoModal },
};
