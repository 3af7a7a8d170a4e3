import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails } from '~/util/navigation/navUtils';

const { RAMP } = RouteNames;
const { MODALS } = RAMP;

export const createQuotesNavDetails = createNavigationDetails(RAMP.QUOTES);
export const createProviderCheckoutNavDetails = createNavigationDetails(RAMP.PROVIDER_CHECKOUT);
export const createAssetSelectorNavDetails = createNavigationDetails(RAMP.ASSET_SELECTOR);
export const createFiatSelectorModalNavigationDetails = createNavigationDetails(MODALS.FIAT_SELECTOR);
export const createPaymentMethodSelectorModalNavigationDetails = createNavigationDetails(
  MODALS.PAYMENT_METHOD_SELECTOR,
);
export const createRegionSelectorModalNavigationDetails = createNavigationDetails(MODALS.REGION_SELECTOR);
export const createIncompatibleAccountTokenModalNavigationDetails = createNavigationDetails(
  MODALS.INCOMPATIBLE_ACCOUNT_TOKEN,
);
export const createUnsupportedRegionModalNavigationDetails = createNavigationDetails(MODALS.UNSUPPORTED_REGION);
export const createAggregatorSettingsModalNavigationDetails = createNavigationDetails(MODALS.AGGREGATOR_SETTINGS);
