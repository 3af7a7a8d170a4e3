import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails } from '~/util/navigation/navUtils';

const { DEPOSIT, RAMP } = RouteNames;

export const createOrdersListNavDetails = createNavigationDetails(RAMP.ORDERS_LIST);
export const createOrderDetailsNavDetails = createNavigationDetails(RAMP.ORDER_DETAILS);
export const createRampsOrderDetailsNavDetails = createNavigationDetails(RAMP.RAMPS_ORDER_DETAILS);
export const createDepositOrderDetailsNavDetails = createNavigationDetails(DEPOSIT.ORDER_DETAILS);
export const createSendTransactionNavDetails = createNavigationDetails(RAMP.SEND_TRANSACTION);
