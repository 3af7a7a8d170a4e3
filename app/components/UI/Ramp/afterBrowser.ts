import { RouteNames, type RouteParams } from '~/navigation/routes';

const { RAMP } = RouteNames;

type ReturnParams =
  | { returnDestination: 'buildQuote' }
  | { returnDestination: 'order'; callbackUrl: string; providerCode: string; walletAddress: string }
  | { returnDestination: 'order'; orderCode: string };

export const createBuildQuoteRoute = () => ({ name: RAMP.BUILD_QUOTE, params: {} });
export const createRampsOrderDetailsRoute = (params: RouteParams[typeof RAMP.RAMPS_ORDER_DETAILS]) => ({
  name: RAMP.RAMPS_ORDER_DETAILS,
  params,
});

/** The whole stack of the purchase once the phone's browser has handed the user back. */
export function getNavigateAfterExternalBrowserRoutes(params: ReturnParams) {
  if (params.returnDestination !== 'order') return [createBuildQuoteRoute()];
  if (!('callbackUrl' in params)) {
    return [createRampsOrderDetailsRoute({ orderId: params.orderCode, showCloseButton: true })];
  }
  const { callbackUrl, providerCode, walletAddress } = params;
  return [createRampsOrderDetailsRoute({ callbackUrl, providerCode, walletAddress, showCloseButton: true })];
}
