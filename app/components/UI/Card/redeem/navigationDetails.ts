import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails } from '~/util/navigation/navUtils';

const { MODALS } = RouteNames.CARD;

export const createCreditBalanceNavigationDetails = createNavigationDetails(MODALS.ID, MODALS.CREDIT_BALANCE);
export const createCreditRefundNavigationDetails = createNavigationDetails(MODALS.ID, MODALS.CREDIT_REFUND);
