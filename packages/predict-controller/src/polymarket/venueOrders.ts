import { wait } from '@nembra/controller-host';
import { type Hex, isObject, tryParseJson } from '@nembra/primitives';
import { type OrderPreview, Side } from '../types/account';
import { type ApiKeyCreds, getL2Headers } from './clobAuth';
import { fetchWithTimeout } from './fetchWithTimeout';
import type { PolymarketProtocol } from './protocol';

/** What has become of an order. Amounts are in dollars and shares, as the order gives and gets them. */
export type OrderOutcome =
  | { status: 'filled'; spentAmount: number; receivedAmount: number }
  | { status: 'unfilled' }
  /** It has been taken, and is not matched yet. */
  | { status: 'waiting' }
  /** The venue has no such order. */
  | { status: 'missing' };

const FOLLOW_POLLS = 30;
const FOLLOW_INTERVAL_MS = 1000;
const ROUNDING = 1.001;
const ENDED_WITHOUT_FILL = ['CANCELED', 'CANCELLED', 'UNMATCHED', 'INVALID', 'EXPIRED'];

type Question = { protocol: PolymarketProtocol; ownerAddress: Hex; apiKey: ApiKeyCreds; orderId: string; side: Side };

/** Asks the venue by the order's hash, which nobody else's order can have. Fails where there is no clear answer. */
export async function lookUpOrder(question: Question): Promise<OrderOutcome> {
  const { protocol, ownerAddress, apiKey, orderId, side } = question;
  const requestPath = `/data/order/${encodeURIComponent(orderId)}`;
  const headers = await getL2Headers({
    l2HeaderArgs: { method: 'GET', requestPath },
    address: ownerAddress,
    apiKey,
  });
  const { ok, status, text } = await fetchWithTimeout(protocol.transport.clobBaseUrl + requestPath, { headers });
  const order = tryParseJson(text);
  if (status === 404 || (ok && order === null)) return { status: 'missing' };
  if (!ok || !isObject(order) || typeof order.status !== 'string') throw new Error('Failed to look up an order');
  const [shares, price] = [Number(order.size_matched), Number(order.price)];
  const state = order.status.toUpperCase();
  if (shares > 0 && price > 0) {
    const dollars = shares * price;
    const [spentAmount, receivedAmount] = side === Side.BUY ? [dollars, shares] : [shares, dollars];
    return { status: 'filled', spentAmount, receivedAmount };
  }
  return { status: ENDED_WITHOUT_FILL.includes(state) ? 'unfilled' : 'waiting' };
}

/** Waits for the end of an order that the venue has, or may have. Without one it gives what was heard last. */
export async function followOrder(question: Question, { polls = FOLLOW_POLLS } = {}): Promise<OrderOutcome> {
  let outcome: OrderOutcome = { status: 'waiting' };
  for (let poll = 1; poll <= polls; poll++) {
    outcome = await lookUpOrder(question).catch(() => ({ status: 'waiting' }));
    if (outcome.status !== 'waiting' && outcome.status !== 'missing') return outcome;
    await wait(FOLLOW_INTERVAL_MS);
  }
  return outcome;
}

/** What the answer to an order says of it, before anybody has to ask. */
export function readSubmittedOrder(response: Record<string, unknown>): OrderOutcome {
  const [spentAmount, receivedAmount] = [Number(response.makingAmount), Number(response.takingAmount)];
  if (spentAmount > 0 && receivedAmount > 0) return { status: 'filled', spentAmount, receivedAmount };
  return { status: response.status === 'unmatched' ? 'unfilled' : 'waiting' };
}

type Fill = { spentAmount: number; receivedAmount: number };

/** No order gives more than it offers, or sells shares for more than a dollar. Where the venue says so, its terms stand in. */
export function toCredibleFill(
  { spentAmount, receivedAmount }: Fill,
  preview: Pick<OrderPreview, 'maxAmountSpent' | 'minAmountReceived' | 'side' | 'tickSize'>,
): Fill {
  const { maxAmountSpent, minAmountReceived, side, tickSize } = preview;
  const mostReceived = side === Side.BUY ? spentAmount / tickSize : spentAmount;
  const isCredible = spentAmount <= maxAmountSpent * ROUNDING && receivedAmount <= mostReceived * ROUNDING;
  return isCredible
    ? { spentAmount, receivedAmount }
    : { spentAmount: maxAmountSpent, receivedAmount: minAmountReceived };
}
