/*
 * Turns a change of an order's status into a toast for the user and, at its end, into one
 * analytics event. The metrics handler first checks whether the end was already reported, then
 * builds either the headless failure or the general payload, and marks the order only after the
 * tracking call has returned. The callback and start-up functions feed the same handler, so the
 * path that sees the end first reports it and later ones stop at the mark. The toast handler must
 * see a change before the metrics handler does, because it still needs the headless context that
 * the latter deletes.
 */
import {
  isTerminalOrderStatus,
  type OrderStatusChange,
  type RampsOrder,
  RampsOrderStatus,
} from '@nembra/ramps-controller';
import { DAY } from '~/constants/time';
import { AppLogger } from '~/util/logger';
import { extractOrderCode } from '~/util/ramps';
import { deleteHeadlessOrderContext, getHeadlessOrderContext } from './headlessOrderContexts';
import { isUnusedPurchase } from './isUnusedPurchase';
import {
  buildHeadlessTransactionFailedParams,
  buildRampsTransactionConfirmedParams,
  buildV2AnalyticsPayload,
  type OrderAnalyticsContext,
} from './orderEvents';
import { showV2OrderToast } from './showV2OrderToast';
import { hasEmittedTerminalOrderAnalytics, markTerminalOrderAnalyticsEmitted } from './terminalOrderAnalytics';
import { trackEvent } from './trackEvent';

/** Orders that were already reported are remembered for longer than this. */
const MISSED_END_MS = 30 * DAY;

/**
 * Typed as strings so that `includes` accepts any status. Cancelled is absent, so a cancelled
 * headless order gets the general payload.
 */
const FAILED: readonly string[] = [RampsOrderStatus.Failed, RampsOrderStatus.IdExpired];

/** Reports the end of an order, once. */
export function handleOrderStatusChangedForMetrics({ order }: OrderStatusChange): void {
  const isTerminal = isTerminalOrderStatus(order.status);
  if (isTerminal && hasEmittedTerminalOrderAnalytics(order)) return;
  const code = extractOrderCode(order.providerOrderId);
  const headlessContext = getHeadlessOrderContext(code);
  try {
    if (headlessContext && FAILED.includes(order.status)) {
      trackEvent('RAMPS_TRANSACTION_FAILED', buildHeadlessTransactionFailedParams(order, headlessContext));
      // Marked only after tracking: if `trackEvent` throws, the order stays unmarked and a later
      // call can still report it.
      markTerminalOrderAnalyticsEmitted(order);
      return;
    }
  } catch (error) {
    AppLogger.error(error, { message: 'RampsController: Failed to track headless RAMPS_TRANSACTION_FAILED' });
    return;
  } finally {
    // Also runs after the returns above, so the context of an ended order does not stay in the
    // store.
    if (headlessContext && isTerminal) deleteHeadlessOrderContext(code);
  }
  try {
    const payload = buildV2AnalyticsPayload(order);
    // An order that has not ended has no payload. Marking it here would suppress its real end.
    if (!payload) return;
    trackEvent(...payload);
    markTerminalOrderAnalyticsEmitted(order);
  } catch (error) {
    AppLogger.error(error, { message: 'RampsController: Failed to track order status changed analytics' });
  }
}

export function handleOrderStatusChangedForNotifications({ order, previousStatus }: OrderStatusChange): void {
  // Reads the headless context, so a completed headless order counts as unused only while that
  // context is still stored. An unused purchase is shown even if the status did not change.
  const isUnused = order.status === RampsOrderStatus.Completed && isUnusedPurchase(order);
  if (!isUnused && !shouldShowOrderStatusToast(previousStatus, order.status)) return;
  showV2OrderToast({
    isUnused,
    orderId: order.providerOrderId,
    cryptocurrency: order.cryptoCurrency?.symbol ?? 'crypto',
    cryptoAmount: order.cryptoAmount,
    status: order.status,
  });
}

export function shouldShowOrderStatusToast(previousStatus: string, currentStatus: string): boolean {
  // Created to Pending passes. Pending to Pending does not, nor does Precreated to Created.
  return previousStatus !== currentStatus && previousStatus !== RampsOrderStatus.Precreated;
}

/** For an order whose provider page has returned to the app, and that has not ended yet. */
export function emitOrderConfirmedAnalyticsFromCallback(order: RampsOrder, context: OrderAnalyticsContext): void {
  if (isTerminalOrderStatus(order.status)) return;
  try {
    trackEvent('RAMPS_TRANSACTION_CONFIRMED', buildRampsTransactionConfirmedParams(order, context));
  } catch (error) {
    const message = 'RampsController: Failed to emit RAMPS_TRANSACTION_CONFIRMED from callback';
    AppLogger.error(error, { message });
  }
}

/** For an order whose end was found outside the polling, which then does not report it. */
export function emitTerminalOrderAnalyticsFromCallback(order: RampsOrder): void {
  if (!isTerminalOrderStatus(order.status)) return;
  try {
    // The metrics handler reads only `order`, so the repeated status has no effect there.
    handleOrderStatusChangedForMetrics({ order, previousStatus: order.status });
  } catch (error) {
    AppLogger.error(error, { message: 'RampsController: Failed to emit terminal order analytics from callback' });
  }
}

/** Reports the orders whose end the last run knew but had not reported when it was killed. */
export function reportMissedEnds(orders: readonly RampsOrder[]): void {
  for (const order of orders) {
    // For an order of 31 days, a missing mark would no longer prove that its end was not reported,
    // so it is skipped.
    if (Date.now() - order.createdAt < MISSED_END_MS) emitTerminalOrderAnalyticsFromCallback(order);
  }
}
