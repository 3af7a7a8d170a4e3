/*
 * Sends the order requests of a wallet's session to the back end, and checks the answers before a
 * caller sees them. The usual path is a quote, an order, then a report of the transfer for each
 * payment leg. The quote is compared with the payment terms, the order with its quote, and the
 * reported transfer with what the order now records. No state is kept here: what has been agreed
 * travels in the quote and the order. A check that fails after a POST rejects the call, but does
 * not undo what the back end has done.
 */
import {
  assertIdMatches,
  assertOrderMatchesQuote,
  assertOrderQuoteMatchesPaymentConfig,
  assertTransactionProofMatches,
  getVornPaymentRoute,
  isAbsent,
  parseOrder,
  parseOrderQuote,
  parsePoints,
  parsePosition,
  requireVornList,
  requireVornObject,
  requireVornPositiveAmount,
  requireVornString,
  VornApiError,
  type VornOrder,
  type VornOrderQuote,
  VornOrderStatus,
  type VornPointsBalance,
  type VornPosition,
  type VornPublicConfig,
  type VornWalletSession,
} from '@nembra/vorn-protocol';
import { readVornApiEnvelope, type VornRequestOptions } from './api';
import { getVornPublicConfig } from './public-config';
import { requestWorkflow, sendWorkflowRequest } from './workflow-requests';

export type VornOrdersPage = { orders: VornOrder[]; nextCursor?: string; hasMore: boolean };

const PAGE_LENGTH = 50;

export async function getVornPoints(
  config: VornPublicConfig,
  session: VornWalletSession,
  options: VornRequestOptions = {},
): Promise<VornPointsBalance> {
  return parsePoints(
    await requestWorkflow(config, session, '/api/v1/points', 'GET', undefined, options),
    session.wallet,
  );
}

export async function getVornPositions(
  config: VornPublicConfig,
  session: VornWalletSession,
  options: VornRequestOptions = {},
): Promise<VornPosition[]> {
  const answer = await requestWorkflow(config, session, '/api/v1/positions', 'GET', undefined, options);
  return requireVornList(answer, 'positions').map((item, index) => parsePosition(item, session.wallet, index));
}

/**
 * Requests a quote for an order. `amountUsdt` is in raw USDT. Without a payment mode, the configuration's default
 * applies.
 */
export async function createVornOrderQuote(
  config: VornPublicConfig,
  session: VornWalletSession,
  amountUsdt: string,
  modeOrOptions?: string | VornRequestOptions,
  givenOptions: VornRequestOptions = {},
): Promise<VornOrderQuote> {
  // The fourth argument may be the mode or the options. If it is an options object, the mode stays
  // undefined and the fifth argument is ignored.
  const [paymentMode, options] =
    typeof modeOrOptions === 'string' ? [modeOrOptions, givenOptions] : [undefined, modeOrOptions ?? givenOptions];
  requireVornPositiveAmount(amountUsdt, 'order amountUsdt');
  // Throws before a request is sent if the mode cannot be used, so no quote is left behind on the
  // back end.
  const terms = requirePaymentTerms(config, paymentMode);
  const body = { amountUsdt, ...(paymentMode && { paymentMode }) };
  const answer = await requestWorkflow(config, session, '/api/v1/orders/quote', 'POST', body, options);
  const quote = parseOrderQuote(answer, config, session.wallet);
  // Compares the strings, not their values, so the back end must repeat the amount exactly as it
  // was sent.
  if (quote.amountUsdt !== amountUsdt) throw new VornApiError('VORN order quote amount changed');
  // The first comparison costs no request. The configuration is fetched again only if it throws,
  // and an error from the second comparison reaches the caller.
  try {
    assertOrderQuoteMatchesPaymentConfig(quote, terms);
  } catch {
    // The configuration may be a minute old, so compare with the current prices. The payment addresses must not have
    // changed.
    assertOrderQuoteMatchesPaymentConfig(quote, withCurrentPrices(terms, await getVornPublicConfig(options)));
  }
  return quote;
}

/** Creates an order. Sending the same request id again returns the same order. */
export async function createVornOrder(
  config: VornPublicConfig,
  session: VornWalletSession,
  quote: VornOrderQuote,
  requestId: string,
  options: VornRequestOptions = {},
): Promise<VornOrder> {
  const body = { quoteId: quote.quoteId, requestId };
  // The request id goes to requestWorkflow as well as into the body. After a lost response, repeat
  // the call with the same id: a new one is a new request for a quote that may be used up.
  const answer = await requestWorkflow(config, session, '/api/v1/orders', 'POST', body, options, requestId);
  const order = parseOrder(answer, config, session.wallet);
  assertOrderMatchesQuote(order, quote, config.usdtDecimals);
  return order;
}

/** Rejects with status 404 if the back end does not know the order. */
export async function getVornOrder(
  config: VornPublicConfig,
  session: VornWalletSession,
  orderId: string,
  options: VornRequestOptions = {},
): Promise<VornOrder> {
  const answer = await requestWorkflow(config, session, orderPath(orderId), 'GET', undefined, options);
  return readOrder(answer, config, session, orderId);
}

/** One page of the wallet's orders, newest first. */
export async function getVornOrders(
  config: VornPublicConfig,
  session: VornWalletSession,
  cursor?: string,
  options: VornRequestOptions = {},
): Promise<VornOrdersPage> {
  // An empty cursor is left out like a missing one, and so asks for the first page. The cursor
  // 'a/b' gives '?limit=50&cursor=a%2Fb'.
  const query = `?limit=${PAGE_LENGTH}${cursor ? `&cursor=${encodeURIComponent(cursor)}` : ''}`;
  const response = await sendWorkflowRequest(config, session, `/api/v1/orders${query}`, 'GET', undefined, options);
  const { data, hasMore, nextCursor } = readVornApiEnvelope(response);
  const items = requireVornList(data, 'orders');
  const isNextGiven = typeof nextCursor === 'string' && nextCursor !== '';
  // The two fields must agree. With hasMore true and no cursor, a caller could not go on; with
  // hasMore false and a cursor, it could not tell whether it has reached the end.
  if (typeof hasMore !== 'boolean' || (hasMore ? !isNextGiven : !isAbsent(nextCursor))) {
    throw new VornApiError('Invalid VORN orders pagination');
  }
  // One order that fails to parse rejects the page, rather than being left out unnoticed.
  const orders = items.map((item) => parseOrder(item, config, session.wallet));
  return { orders, hasMore, ...(hasMore && { nextCursor: nextCursor as string }) };
}

export async function cancelVornOrder(
  config: VornPublicConfig,
  session: VornWalletSession,
  orderId: string,
  options: VornRequestOptions = {},
): Promise<VornOrder> {
  const answer = await requestWorkflow(config, session, `${orderPath(orderId)}/cancel`, 'POST', undefined, options);
  const order = readOrder(answer, config, session, orderId);
  // An answer without an error is not enough: the order itself must say that it has ended. Expired
  // counts too, for an order that ran out before the request arrived.
  if (order.status !== VornOrderStatus.Cancelled && order.status !== VornOrderStatus.Expired) {
    throw new VornApiError('VORN order cancellation was not confirmed');
  }
  return order;
}

export async function cancelVornOrderQuote(
  config: VornPublicConfig,
  session: VornWalletSession,
  quoteId: string,
  options: VornRequestOptions = {},
): Promise<VornOrderQuote> {
  const path = `/api/v1/orders/quotes/${encodeURIComponent(quoteId)}/cancel` as const;
  const label = 'order quote cancellation';
  const data = requireVornObject(await requestWorkflow(config, session, path, 'POST', undefined, options), label);
  // The status is read from the raw answer, before the same data is parsed as a quote.
  if (requireVornString(data.status, `${label} status`) !== VornOrderStatus.Cancelled) {
    throw new VornApiError(`VORN ${label} was not confirmed`);
  }
  const quote = parseOrderQuote(data, config, session.wallet);
  assertIdMatches(quote.quoteId, quoteId, 'order quote id');
  return quote;
}

/** Reports the transfer that has paid the order, or one of its legs, to the back end. */
export async function attachVornOrderPayment(
  config: VornPublicConfig,
  session: VornWalletSession,
  orderId: string,
  txHash: string,
  logIndex: number,
  options: VornRequestOptions = {},
  legId?: string,
): Promise<VornOrder> {
  // An empty legId is left out like a missing one, here and in the check below, so the transfer
  // then stands for the whole order.
  const body = { txHash, logIndex, ...(legId && { legId }) };
  const answer = await requestWorkflow(config, session, `${orderPath(orderId)}/payment-tx`, 'POST', body, options);
  const order = readOrder(answer, config, session, orderId);
  if (!legId) {
    assertTransactionProofMatches(order.paymentTxHash, order.paymentLogIndex, txHash, logIndex, 'order payment');
    return order;
  }
  // The case of the asset id does not matter: 'wld' finds the leg 'WLD'. The body above still
  // carries the id as the caller wrote it.
  const leg = order.paymentLegs.find(({ assetId }) => assetId.toUpperCase() === legId.toUpperCase());
  if (!leg) throw new VornApiError('VORN order payment leg was not returned');
  assertTransactionProofMatches(leg.txHash, leg.logIndex, txHash, logIndex, `order payment leg ${legId}`);
  return order;
}

/** The configuration, with the payment terms of the given mode. */
function requirePaymentTerms(config: VornPublicConfig, mode: string | undefined): VornPublicConfig {
  // Without a mode, or without a list of modes in the configuration, nothing is ruled out at this
  // step.
  const isAccepted = !mode || !config.paymentModes || config.paymentModes.some((accepted) => accepted === mode);
  const route = getVornPaymentRoute(config, mode);
  // Undefined if there is no route, which counts as not offered. An asset without an enabled flag
  // counts as enabled; a single disabled one rules out the route, because an order may need all
  // its legs.
  const isOffered = route?.paymentAssets.every(({ enabled }) => enabled !== false);
  // The route comes last, so its fields replace those of the configuration.
  if (isAccepted && isOffered) return { ...config, ...route };
  // A configuration that names no payment mode but has a USDT collection address is used as it is.
  // A caller who asked for a mode never gets this fallback.
  if (!mode && !config.paymentMode && config.usdtCollectionAddress) return config;
  throw new VornApiError('VORN order payment mode is unavailable');
}

/**
 * Takes nothing but prices from the current configuration. The addresses stay those of the
 * caller's terms, so a quote with another address fails the second comparison as well.
 */
function withCurrentPrices(terms: VornPublicConfig, current: VornPublicConfig): VornPublicConfig {
  const route = getVornPaymentRoute(current, terms.paymentMode);
  const priceOf = (assetId: string) => route?.paymentAssets.find((asset) => asset.assetId === assetId)?.priceUsdtRaw;
  const paymentAssets = terms.paymentAssets?.map((asset) => ({
    ...asset,
    priceUsdtRaw: priceOf(asset.assetId) ?? asset.priceUsdtRaw,
  }));
  return { ...terms, paymentAssets };
}

/**
 * For requests about a known order: an answer about a different order is refused, even if it
 * belongs to the same wallet.
 */
function readOrder(answer: unknown, config: VornPublicConfig, session: VornWalletSession, orderId: string): VornOrder {
  const order = parseOrder(answer, config, session.wallet);
  assertIdMatches(order.id, orderId, 'order id');
  return order;
}

const orderPath = (orderId: string) => `/api/v1/orders/${encodeURIComponent(orderId)}` as const;
