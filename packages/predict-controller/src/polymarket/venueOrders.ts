import { wait } from '@nembra/controller-host';
import { type Hex, isObject, tryParseJson } from '@nembra/primitives';
import { type OrderPreview, Side } from '../types/account';
import { type ApiKeyCreds, getL2Headers } from './clobAuth';
import { fetchWithTimeout } from './fetchWithTimeout';
import type { PolymarketProtocol } from './protocol';

/** The result of an order. Amounts are what it spent and received, in dollars or shares. */
export type OrderOutcome =
  | { status: 'filled'; spentAmount: number; receivedAmount: number }
  | { status: 'unfilled' }
  /** The venue has accepted the order, and not matched it yet. */
  | { status: 'waiting' }
  /** The venue does not know the order. */
  | { status: 'missing' };

const FOLLOW_POLLS = 30;
const FOLLOW_INTERVAL_MS = 1000;
const ROUNDING = 1.001;
const ENDED_WITHOUT_FILL = ['CANCELED', 'CANCELLED', 'UNMATCHED', 'INVALID', 'EXPIRED'];

/** Thrown when the venue refuses to say what became of an order, for which the credentials may be the reason. */
export class LookUpRefusal extends Error {
  override readonly name = 'LookUpRefusal';
}

type Question = { protocol: PolymarketProtocol; ownerAddress: Hex; apiKey: ApiKeyCreds; orderId: string; side: Side };

/** Asks the venue by the order's hash, which is unique. Rejects when the answer is unclear. */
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
  if (status >= 400 && status < 500 && status !== 429) throw new LookUpRefusal(`Failed to look up an order: ${status}`);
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

/** Polls until the order is filled or has ended, and returns the last status if neither happens in time. */
export async function followOrder(question: Question, { polls = FOLLOW_POLLS } = {}): Promise<OrderOutcome> {
  let outcome: OrderOutcome = { status: 'waiting' };
  for (let poll = 1; poll <= polls; poll++) {
    outcome = await lookUpOrder(question).catch(() => ({ status: 'waiting' }));
    if (outcome.status !== 'waiting' && outcome.status !== 'missing') return outcome;
    await wait(FOLLOW_INTERVAL_MS);
  }
  return outcome;
}

/** The result as far as the answer to the order itself contains it. */
export function readSubmittedOrder(response: Record<string, unknown>): OrderOutcome {
  const [spentAmount, receivedAmount] = [Number(response.makingAmount), Number(response.takingAmount)];
  if (spentAmount > 0 && receivedAmount > 0) return { status: 'filled', spentAmount, receivedAmount };
  return { status: response.status === 'unmatched' ? 'unfilled' : 'waiting' };
}

type Fill = { spentAmount: number; receivedAmount: number };

/**
 * No order spends more than it offers, or sells shares above a dollar. If the venue reports that, the preview's amounts
 * are used.
 */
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
