export { visitInBrowser } from './browserVisit';
export { getRampsButtonClickData, trackRampsButtonClick } from './buttonClick';
export { buyFromHome } from './buyFromHome';
export { createCheckoutNavDetails } from './checkout/Checkout';
export { getProviderWebviewColors } from './checkout/getProviderWebviewColors';
export { keepAsking } from './checkout/keepAsking';
export { readReturnedOrder } from './checkout/readReturnedOrder';
export { useAppQuestion } from './checkout/useAppQuestion';
export { buyLink, rampReturnLink, sellLink } from './deepLinks';
export { ErrorView, type ErrorViewProps } from './errors/ErrorView';
export { goToBuy, goToSell } from './goToBuy';
export { isPaidOrder, readCheckoutOrder } from './headless/readCheckoutOrder';
export {
  getSession,
  type HeadlessBuyCallbacks,
  type HeadlessBuyParams,
  type OpenedCheckout,
  RAMP_SURFACE,
  startHeadlessBuy,
} from './headless/sessions';
export { useBlinkingCursor } from './hooks/useBlinkingCursor';
export { useFetchRampNetworks } from './hooks/useFetchRampNetworks';
export { useRampAccountAddress } from './hooks/useRampAccountAddress';
export { useRampsCountries, useRampsTokens } from './hooks/useRampsCatalogue';
export { useRampsOrders } from './hooks/useRampsOrders';
export { useRampsPaymentMethods } from './hooks/useRampsPaymentMethods';
export { useRampsProviders } from './hooks/useRampsProviders';
export { useRampsUserRegion } from './hooks/useRampsUserRegion';
export { getTokenBuyabilityKey, useTokensBuyability } from './hooks/useTokensBuyability';
export { awaitsTransfer, createBankDetailsNavDetails } from './native/placeNativeOrder';
export {
  createBuyNavigationDetails,
  createRampNavigationDetails,
  createSellNavigationDetails,
  handleRedirection,
} from './navigation';
export { openProviderPage } from './openProviderPage';
export { PaymentMethodIcon } from './PaymentMethodIcon';
export { parseUserFacingError } from './parseUserFacingError';
export {
  type CompletedOrder,
  completedOrdersFromFiatOrders,
  completedOrdersFromRampsOrders,
  determinePreferredProvider,
} from './preferredProvider';
export { getProviderSupportUrl, toWebPage } from './providerLinks';
export { RAMPS_QUOTES_STALE_TIME_MS, rampsQueries } from './queries/rampsQueries';
export { RampsBootstrap } from './RampsBootstrap';
export { reportRampsError } from './reportRampsError';
export { useCashBuyItem, useHandleOnBuy } from './tokenPage';
export { NetworksFilterBar } from './tokens/NetworksFilterBar';
