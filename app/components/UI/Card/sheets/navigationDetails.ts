import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails } from '~/util/navigation/navUtils';

const { MODALS } = RouteNames.CARD;

export const createPasswordBottomSheetNavigationDetails = createNavigationDetails(MODALS.ID, MODALS.PASSWORD);
export const createViewPinBottomSheetNavigationDetails = createNavigationDetails(MODALS.ID, MODALS.VIEW_PIN);
export const createAssetSelectionModalNavigationDetails = createNavigationDetails(MODALS.ID, MODALS.ASSET_SELECTION);
export const createAddFundsNavigationDetails = createNavigationDetails(MODALS.ID, MODALS.ADD_FUNDS);
export const createLegalNavigationDetails = createNavigationDetails(MODALS.ID, MODALS.LEGAL);
