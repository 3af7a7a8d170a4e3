import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails } from '~/util/navigation/navUtils';
import type { QuickBuyParams } from './types';

const { MODAL, SHEET } = RouteNames;
const createDetails = createNavigationDetails(MODAL.ROOT_MODAL_FLOW, SHEET.QUICK_BUY);

/** Opens the sheet over any screen. */
export const createQuickBuyNavDetails = (params: QuickBuyParams) => createDetails(params);
