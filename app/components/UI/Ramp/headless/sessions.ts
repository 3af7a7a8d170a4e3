import { isObject, toErrorMessage } from '@nembra/primitives';
import { RampsOrderStatus, type RampsQuote } from '@nembra/ramps-controller';
import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames, type RouteParams } from '~/navigation/routes';
import { selectRampsOrders } from '~/selectors/rampsController';
import { AppLogger } from '~/util/logger';

const { RAMP } = RouteNames;

/** The features that start purchases without the buy screens. */
export const RAMP_SURFACE = { MONEY_ACCOUNT: 'money_account', PERPS: 'perps', PREDICTION: 'prediction' } as const;

export type HeadlessBuyParams = {
  quote: RampsQuote;
  /** A CAIP-19 id. */
  assetId: string;
  /** The amount to spend, in fiat. */
  amount: number | string;
  currency?: string;
  paymentMethodId?: string;
  /** The feature that starts the purchase. */
  rampSurface: string;
  /** The address for which the quote was made. By default, that of the selected account. */
  walletAddress?: string;
};

export type HeadlessBuyError = { code: string; message: string };

/** A provider's page that was opened for the payment. */
export type OpenedCheckout = {
  providerCode: string;
  walletAddress: string;
  /** Undefined if the provider creates its orders only after the payment. */
  orderId?: string;
};

/** Exactly one of `onOrderCreated`, `onError` and a dismissal is called; an order is followed by `onClose`. */
export type HeadlessBuyCallbacks = {
  /** Called first. A user who leaves the provider's page may have paid there, which `findPaidOrder` can check later. */
  onCheckoutOpened?(checkout: OpenedCheckout): void;
  onOrderCreated(orderId: string): void;
  onError(error: HeadlessBuyError): void;
  onClose(end: { reason: HeadlessCloseReason }): void;
};

export type HeadlessCloseReason = 'completed' | 'user_dismissed';
/** `settling`: the provider has returned the user, and the order is being looked up. */
export type HeadlessSessionStatus = 'pending' | 'continued' | 'settling';

export type HeadlessSession = {
  status: HeadlessSessionStatus;
  params: HeadlessBuyParams;
  callbacks: HeadlessBuyCallbacks;
  /**
   * The orders that existed before. If an old return link is opened again, it leads to one of these and not to this
   * purchase.
   */
  earlierOrderIds: ReadonlySet<string>;
};

const sessions = new Map<string, HeadlessSession>();

/** Creates the session of a purchase started by a feature. */
export function openSession(params: HeadlessBuyParams, callbacks: HeadlessBuyCallbacks): { sessionId: string } {
  const sessionId = crypto.randomUUID();
  const earlier = selectRampsOrders(ReduxService.store.getState()).filter(
    ({ status }) => status !== RampsOrderStatus.Precreated,
  );
  const earlierOrderIds = new Set(earlier.map(({ providerOrderId }) => providerOrderId));
  sessions.set(sessionId, { status: 'pending', params, callbacks, earlierOrderIds });
  return { sessionId };
}

/**
 * Buys crypto with a quote that a feature has chosen. The screens open over the caller's, and are closed when the
 * callbacks report the end.
 */
export function startHeadlessBuy(params: HeadlessBuyParams, callbacks: HeadlessBuyCallbacks): { sessionId: string } {
  const session = openSession(params, callbacks);
  const details = createHeadlessHostNavDetails({ headlessSessionId: session.sessionId });
  NavigationHolder.navigation?.navigate(...details);
  return session;
}

/** The host belongs to the purchase's own stack, which is closed as a whole. */
export const createHeadlessHostNavDetails = (params: RouteParams[typeof RAMP.HEADLESS_HOST]) =>
  [RAMP.HEADLESS_FLOW, { screen: RAMP.TOKEN_SELECTION_ROOT, params: { screen: RAMP.HEADLESS_HOST, params } }] as const;

export const getSession = (sessionId: string | undefined): HeadlessSession | undefined =>
  sessionId === undefined ? undefined : sessions.get(sessionId);

export function setStatus(sessionId: string, status: HeadlessSessionStatus): void {
  const session = sessions.get(sessionId);
  if (session) sessions.set(sessionId, { ...session, status });
}

export function tellOfCheckout(sessionId: string | undefined, checkout: OpenedCheckout): void {
  const session = getSession(sessionId);
  if (session) tell(() => session.callbacks.onCheckoutOpened?.(checkout));
}

export function closeSession(sessionId: string, end: { reason: HeadlessCloseReason }): void {
  const session = take(sessionId);
  if (session) tell(() => session.callbacks.onClose(end));
}

/** Returns false if the session has already ended. */
export function failSession(sessionId: string | undefined, error: unknown): boolean {
  const session = take(sessionId);
  if (!session) return false;
  const code = isObject(error) && typeof error.code === 'string' ? error.code : 'UNKNOWN';
  tell(() => session.callbacks.onError({ code, message: toErrorMessage(error) }));
  return true;
}

// The session is removed first, so that a callback cannot end it a second time.
function take(sessionId: string | undefined): HeadlessSession | undefined {
  const session = getSession(sessionId);
  if (sessionId !== undefined) sessions.delete(sessionId);
  return session;
}

function tell(call: () => void): void {
  try {
    call();
  } catch (error) {
    AppLogger.error(error, 'The caller of a purchase could not take its news');
  }
}
