import { isObject, toErrorMessage } from '@nembra/primitives';
import { RampsOrderStatus, type RampsQuote } from '@nembra/ramps-controller';
import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames, type RouteParams } from '~/navigation/routes';
import { selectRampsOrders } from '~/selectors/rampsController';
import { AppLogger } from '~/util/logger';

const { RAMP } = RouteNames;

/** The features that buy without the buy screens. */
export const RAMP_SURFACE = { MONEY_ACCOUNT: 'money_account', PERPS: 'perps', PREDICTION: 'prediction' } as const;

export type HeadlessBuyParams = {
  quote: RampsQuote;
  /** CAIP-19. */
  assetId: string;
  /** Of money. */
  amount: number | string;
  currency?: string;
  paymentMethodId?: string;
  /** The feature that buys. */
  rampSurface: string;
  /** For which the quote was made. The selected account's unless given. */
  walletAddress?: string;
};

export type HeadlessBuyError = { code: string; message: string };

/** Where the user is asked to pay. */
export type OpenedCheckout = {
  providerCode: string;
  walletAddress: string;
  /** Nothing where the provider names its orders only once they are paid. */
  orderId?: string;
};

/** Exactly one of `onOrderCreated`, `onError` and a dismissal is heard; after an order comes `onClose` too. */
export type HeadlessBuyCallbacks = {
  /** Heard first: whoever leaves a provider's page may have paid there, and `findPaidOrder` tells later. */
  onCheckoutOpened?(checkout: OpenedCheckout): void;
  onOrderCreated(orderId: string): void;
  onError(error: HeadlessBuyError): void;
  onClose(end: { reason: HeadlessCloseReason }): void;
};

export type HeadlessCloseReason = 'completed' | 'user_dismissed';
/** settling: the provider has led back, and the order is being looked up. */
export type HeadlessSessionStatus = 'pending' | 'continued' | 'settling';

export type HeadlessSession = {
  status: HeadlessSessionStatus;
  params: HeadlessBuyParams;
  callbacks: HeadlessBuyCallbacks;
  /** Orders that were there before. A way back that is taken again leads to one of them, and not to this purchase. */
  earlierOrderIds: ReadonlySet<string>;
};

const sessions = new Map<string, HeadlessSession>();

/** Keeps a purchase that a feature makes for the user, until it has ended. */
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
 * Buys for the user with a quote that a feature has chosen. Its screens open over the caller's, which is there again when
 * the callbacks have told the end.
 */
export function startHeadlessBuy(params: HeadlessBuyParams, callbacks: HeadlessBuyCallbacks): { sessionId: string } {
  const session = openSession(params, callbacks);
  const details = createHeadlessHostNavDetails({ headlessSessionId: session.sessionId });
  NavigationHolder.navigation?.navigate(...details);
  return session;
}

/** The host lies in the stack of the purchase, which is left as a whole. */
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

/** False when the session has ended before. */
export function failSession(sessionId: string | undefined, error: unknown): boolean {
  const session = take(sessionId);
  if (!session) return false;
  const code = isObject(error) && typeof error.code === 'string' ? error.code : 'UNKNOWN';
  tell(() => session.callbacks.onError({ code, message: toErrorMessage(error) }));
  return true;
}

// It is forgotten first: whatever its caller does on hearing of the end must not end it again.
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
