import { toErrorMessage } from '@nembra/primitives';
import { isTerminalOrderStatus, type RampsOrder } from '@nembra/ramps-controller';
import type { UnknownAction } from '@reduxjs/toolkit';
import { protectWalletModalVisible } from '~/actions/user';
import {
  emitOrderConfirmedAnalyticsFromCallback,
  emitTerminalOrderAnalyticsFromCallback,
  setHeadlessOrderContext,
  trackEvent,
} from '~/core/Ramps';
import { AppLogger } from '~/util/logger';
import { closeSession, failSession, getSession, type HeadlessSession, setStatus } from './sessions';

type Callback = {
  sessionId: string;
  session: HeadlessSession;
  providerCode: string;
  callbackUrl: string;
  walletAddress: string;
  headlessRampSurface: string;
  regionCode?: string;
  getOrderFromCallback(
    providerCode: string,
    callbackUrl: string,
    walletAddress: string,
  ): Promise<RampsOrder | undefined>;
  addOrder(order: RampsOrder): void;
  dispatch(action: UnknownAction): void;
  dismissActiveHeadlessFlow(): void;
};

/**
 * Reads the order with which a provider has returned the user, and passes it to the feature that started the purchase.
 */
export async function handleHeadlessCheckoutCallback({
  sessionId,
  session,
  providerCode,
  callbackUrl,
  walletAddress,
  headlessRampSurface: rampSurface,
  regionCode,
  getOrderFromCallback,
  addOrder,
  dispatch,
  dismissActiveHeadlessFlow,
}: Callback): Promise<void> {
  // The user may have paid, so leaving the screen no longer cancels the purchase.
  setStatus(sessionId, 'settling');
  const order = await getOrderFromCallback(providerCode, callbackUrl, walletAddress);
  const isNew = order && !session.earlierOrderIds.has(order.providerOrderId);
  if (!isNew) throw new Error('Order could not be retrieved from callback');
  addOrder(order);
  tellHeadlessOrder({ sessionId, session, order, rampSurface, regionCode, dispatch });
  dismissActiveHeadlessFlow();
}

type HeadlessOrder = Pick<Callback, 'sessionId' | 'session' | 'regionCode' | 'dispatch'> & {
  order: RampsOrder;
  rampSurface: string;
};

/** Passes an order to the caller and ends the session. The caller then tracks the order by its id. */
export function tellHeadlessOrder({
  sessionId,
  session,
  order,
  rampSurface,
  regionCode,
  dispatch,
}: HeadlessOrder): void {
  // Analytics events read this context.
  setHeadlessOrderContext(order.providerOrderId, { rampSurface, region: regionCode ?? '' });
  if (isTerminalOrderStatus(order.status)) emitTerminalOrderAnalyticsFromCallback(order);
  else emitOrderConfirmedAnalyticsFromCallback(order, { rampType: 'HEADLESS', rampSurface, region: regionCode });
  dispatch(protectWalletModalVisible());
  try {
    session.callbacks.onOrderCreated(order.providerOrderId);
  } catch (error) {
    AppLogger.error(error, 'UnifiedCheckout: onOrderCreated callback threw');
  }
  closeSession(sessionId, { reason: 'completed' });
}

type FailingCheckout = {
  sessionId?: string;
  orderId?: string | null;
  region?: string;
  network?: string;
  cryptocurrency?: string;
  currency?: string;
  dismissActiveHeadlessFlow(): void;
};

/**
 * Returns a function for one checkout screen that ends its session with an error. It returns true only the first time;
 * otherwise the screen shows the error itself.
 */
export function createHeadlessCheckoutFailure(getCheckout: () => FailingCheckout): (error: unknown) => boolean {
  let hasFailed = false;
  return function failHeadlessCheckout(error) {
    if (hasFailed) return false;
    const { sessionId, dismissActiveHeadlessFlow, ...checkout } = getCheckout();
    const session = getSession(sessionId);
    if (!failSession(sessionId, error)) return false;
    hasFailed = true;
    if (session) trackEvent('RAMPS_ORDER_FAILED', buildFailure(session, checkout, error));
    dismissActiveHeadlessFlow();
    return true;
  };
}

const buildFailure = (
  { params }: HeadlessSession,
  { orderId, region, network, cryptocurrency, currency }: Omit<FailingCheckout, 'dismissActiveHeadlessFlow'>,
  error: unknown,
) =>
  buildHeadlessOrderFailedProps({
    rampSurface: params.rampSurface,
    providerOrderId: orderId ?? undefined,
    amountSource: Number(params.quote.quote?.amountIn ?? params.amount ?? 0),
    amountDestination: Number(params.quote.quote?.amountOut ?? 0),
    paymentMethodId: params.quote.quote?.paymentMethod ?? '',
    region: region ?? '',
    chainId: network ?? '',
    currencyDestination: cryptocurrency ?? '',
    currencyDestinationSymbol: cryptocurrency,
    currencySource: currency ?? '',
    errorMessage: toErrorMessage(error),
  });

type FailedOrder = {
  rampSurface: string;
  providerOrderId?: string;
  amountSource: number;
  amountDestination: number;
  paymentMethodId: string;
  region: string;
  chainId: string;
  currencyDestination: string;
  currencyDestinationSymbol?: string;
  currencySource: string;
  errorMessage: string;
};

export const buildHeadlessOrderFailedProps = (order: FailedOrder) => ({
  ramp_type: 'HEADLESS',
  ramp_surface: order.rampSurface,
  ...(order.providerOrderId && { provider_order_id: order.providerOrderId }),
  amount_source: order.amountSource,
  amount_destination: order.amountDestination,
  payment_method_id: order.paymentMethodId,
  region: order.region,
  chain_id: order.chainId,
  currency_destination: order.currencyDestination,
  currency_destination_symbol: order.currencyDestinationSymbol,
  currency_source: order.currencySource,
  error_message: order.errorMessage,
});
