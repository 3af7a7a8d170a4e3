import { PERFORMANCE_CONFIG, type PerpsOrder, type PerpsPosition } from '@nembra/perps-controller';
import { BigNumber } from 'bignumber.js';
import { DevLogger } from '~/util/logger';
import { endTrace, TraceOperation, trace } from '~/util/trace';
import {
  buildPerpsCufStartTags,
  PERPS_CUF_BOUNDARY,
  PERPS_CUF_END_REASON,
  PERPS_CUF_TAG,
  type PerpsCufEndReason,
  type PerpsCufTags,
} from './cufTags';
import { settlePerpsForegroundOnSpan } from './foregroundSpan';

/** How long to wait for an action's effect in the live data. */
export const PERPS_CUF_STREAM_TIMEOUT_MS = 30_000;
/** How far the live data may be ahead of the controller's answer. */
export const PERPS_CUF_STREAM_CONFIRM_RACE_MS = 1_000;

/** The change in the live data that completes an action. */
type Watch =
  | { kind: 'orderAbsent'; orderId: string }
  | { kind: 'orderPriceUpdated'; orderId: string; price: string }
  | ({ kind: 'orderPresentOrFilled'; orderId: string } & Baseline)
  | { kind: 'positionClosed'; symbol: string; size: string }
  | { kind: 'tpslChanged'; symbol: string; snapshot: string }
  | { kind: 'anyPositions' }
  | ({ kind: 'placedOrder' } & Baseline);

/** The position before the action. If it is not known, the next update supplies it. */
type Baseline = { symbol: string; snapshot?: string; isBaselinePending: boolean };

type Operation = {
  name: string;
  watch?: Watch;
  /** True until the controller has accepted the request. The live data may show its effect earlier. */
  isAwaitingAcceptance?: boolean;
  confirmedAt?: number;
};

export type PerpsRenderedPosition = { position: Pick<PerpsPosition, 'symbol' | 'size'>; renderedAt: number };
type DeliveredOrders = readonly Pick<PerpsOrder, 'orderId' | 'price'>[];
type PlacedOrder = { id: string; result?: PerpsRenderedPosition; wake?: () => void };

const CONFIRMED_BY_STREAM = { [PERPS_CUF_TAG.SUCCESS]: true, [PERPS_CUF_TAG.BOUNDARY]: PERPS_CUF_BOUNDARY.STREAM };

const operations = new Map<string, Operation>();
let placed: PlacedOrder | undefined;
/** The last live data. Feeds only send changes, so data from before the controller's answer is not repeated. */
let delivered: { orders?: DeliveredOrders; positions?: readonly PerpsPosition[] } = {};
let lastId = 0;

const log = (text: string, data: unknown) =>
  DevLogger.log(`${PERFORMANCE_CONFIG.LoggingMarkers.SentryPerformance} PerpsCUF: ${text} ${JSON.stringify(data)}`);

/** Measures a user's action until its effect appears in the live data. Returns the trace's id. */
export function startPerpsCufTrace({
  name,
  op = TraceOperation.PerpsOperation,
  tags,
  ...request
}: {
  name: string;
  op?: string;
  tags?: PerpsCufTags;
  startTime?: number;
  data?: Record<string, unknown>;
}): string {
  const id = `${name}-${++lastId}`;
  const allTags = buildPerpsCufStartTags(tags);
  operations.set(id, { name });
  log(`${name} started`, allTags);
  trace({ ...request, name, op, id, tags: allTags });
  return id;
}

/** Ends a trace. Further calls do nothing. */
export function endPerpsCufTrace({
  id,
  data,
  timestamp,
}: {
  id: string;
  data?: Record<string, unknown>;
  timestamp?: number;
}): void {
  const operation = operations.get(id);
  if (!operation) return;
  operations.delete(id);
  log(`${operation.name} completed`, data ?? {});
  endTrace({ name: operation.name, id, data, ...(timestamp !== undefined && { timestamp }) });
  if (data?.[PERPS_CUF_TAG.SUCCESS] !== false) settlePerpsForegroundOnSpan(operation.name);
}

const fail = (id: string, reason: PerpsCufEndReason) =>
  endPerpsCufTrace({ id, data: { [PERPS_CUF_TAG.SUCCESS]: false, [PERPS_CUF_TAG.REASON]: reason } });

/** Fails the trace after a delay. The reason tells whether the stream or the controller did not answer. */
export function endPerpsCufRequestAfter(id: string, hasReturned: () => boolean, delayMs: number): void {
  setTimeout(() => {
    fail(id, hasReturned() ? PERPS_CUF_END_REASON.STREAM_TIMEOUT : PERPS_CUF_END_REASON.CONTROLLER_TIMEOUT);
  }, delayMs);
}

function watch(id: string, what: Watch, isAwaitingAcceptance: boolean): void {
  const operation = operations.get(id);
  if (operation) Object.assign(operation, { watch: what, isAwaitingAcceptance });
}

export const watchPerpsCufOrderAbsent = (id: string, orderId: string): void =>
  watch(id, { kind: 'orderAbsent', orderId }, true);

export const watchPerpsCufOrderPriceUpdated = (id: string, orderId: string, price: string): void =>
  watch(id, { kind: 'orderPriceUpdated', orderId, price }, true);

/** Called after the controller's answer, which contains the order's id. `position` is the one before the order. */
export function watchPerpsCufOrderPresentOrFilled(
  id: string,
  { orderId, symbol, position }: { orderId: string; symbol: string; position: PerpsPosition | undefined },
): void {
  const baseline = toBaseline(symbol, position);
  watch(id, { kind: 'orderPresentOrFilled', orderId, ...baseline }, false);
  const { orders, positions } = delivered;
  const isFilled = positions && isFillRendered(baseline, findPosition(positions, symbol));
  if (isFilled) endPerpsCufTrace({ id, data: CONFIRMED_BY_STREAM });
  else handlePerpsCufOrdersDelivered(orders);
}

export const watchPerpsCufPositionClosed = (id: string, { symbol, size }: PerpsPosition): void =>
  watch(id, { kind: 'positionClosed', symbol, size }, true);

export const watchPerpsCufTpslChanged = (id: string, position: PerpsPosition): void =>
  watch(id, { kind: 'tpslChanged', symbol: position.symbol, snapshot: describeTpsl(position) }, true);

export const watchPerpsCufAnyPositions = (id: string): void => watch(id, { kind: 'anyPositions' }, false);

/** Called when the controller has accepted the request. An effect that the live data showed earlier now counts. */
export function acceptPerpsCufRequest(id: string): void {
  const operation = operations.get(id);
  if (!operation) return;
  operation.isAwaitingAcceptance = false;
  const { confirmedAt } = operation;
  if (confirmedAt === undefined) {
    handlePerpsCufOrdersDelivered(delivered.orders);
    return;
  }
  const isRace = Date.now() - confirmedAt <= PERPS_CUF_STREAM_CONFIRM_RACE_MS;
  endPerpsCufTrace({ id, data: CONFIRMED_BY_STREAM, ...(isRace && { timestamp: confirmedAt }) });
}

/** Waits for this order's position, and ends the trace of an earlier order. */
export function armPerpsPlaceOrderCuf(
  id: string,
  symbol: string,
  baseline: PerpsPosition | undefined,
  isBaselineKnown = true,
): void {
  const previous = placed;
  if (previous && previous.id !== id) fail(previous.id, PERPS_CUF_END_REASON.SUPERSEDED);
  placed = { id };
  previous?.wake?.();
  const known = isBaselineKnown ? toBaseline(symbol, baseline) : { symbol, isBaselinePending: true };
  watch(id, { kind: 'placedOrder', ...known }, false);
}

/** Resolves with undefined on a timeout, or when another order has been placed. */
export function waitForPerpsPlaceOrderPositionRendered(
  timeoutMs: number,
  id: string,
): Promise<PerpsRenderedPosition | undefined> {
  const order = placed;
  if (order?.id !== id || !operations.has(id)) return Promise.resolve(undefined);
  if (order.result) return Promise.resolve(order.result);
  return new Promise((resolve) => {
    const finish = () => {
      clearTimeout(timer);
      resolve(placed === order ? order.result : undefined);
    };
    const timer = setTimeout(finish, timeoutMs);
    order.wake?.();
    order.wake = finish;
  });
}

export function clearPendingPerpsCufTraces(reason: PerpsCufEndReason = PERPS_CUF_END_REASON.DISCONNECTED): void {
  for (const id of [...operations.keys()]) fail(id, reason);
  delivered = {};
  const left = placed;
  placed = undefined;
  left?.wake?.();
}

type Verdict = 'confirmed' | 'deferred' | undefined;

/** Ends the traces that an update confirms, except those the controller has not answered yet. */
function judge(
  decide: (watch: Watch, operation: Operation, id: string) => boolean,
  onConfirm: (() => void) | undefined,
  hasMoreToTell = () => false,
): void {
  const verdicts = [...operations].map(([id, operation]): [string, Verdict] => {
    if (!operation.watch || !decide(operation.watch, operation, id)) return [id, undefined];
    if (!operation.isAwaitingAcceptance) return [id, 'confirmed'];
    operation.confirmedAt ??= Date.now();
    return [id, 'deferred'];
  });
  if (verdicts.some(([, verdict]) => verdict) || hasMoreToTell()) onConfirm?.();
  for (const [id, verdict] of verdicts) {
    if (verdict === 'confirmed') endPerpsCufTrace({ id, data: CONFIRMED_BY_STREAM });
  }
}

export function handlePerpsCufOrdersDelivered(
  orders: DeliveredOrders | null | undefined,
  onConfirm?: () => void,
): void {
  if (!orders) return;
  delivered.orders = orders;
  if (operations.size === 0) return;
  judge((what, { isAwaitingAcceptance }) => {
    if (!('orderId' in what)) return false;
    const order = orders.find(({ orderId }) => orderId === what.orderId);
    if (what.kind === 'orderAbsent') return !order;
    if (what.kind === 'orderPresentOrFilled') return order !== undefined;
    return order ? orderPriceMatches(what.price, order.price) : !isAwaitingAcceptance;
  }, onConfirm);
}

export function handlePerpsCufPositionsDelivered(
  positions: readonly PerpsPosition[] | null | undefined,
  onConfirm?: () => void,
): void {
  if (!positions) return;
  delivered.positions = positions;
  if (operations.size === 0) return;
  const find = (wanted: string) => findPosition(positions, wanted);
  let rendered: PerpsRenderedPosition | undefined;
  judge(
    (what, _operation, id) => {
      switch (what.kind) {
        case 'positionClosed':
          return Math.abs(Number(find(what.symbol)?.size ?? 0)) < Math.abs(Number(what.size));
        case 'tpslChanged': {
          const position = find(what.symbol);
          return position !== undefined && describeTpsl(position) !== what.snapshot;
        }
        case 'orderPresentOrFilled':
          return isFillRendered(what, find(what.symbol));
        case 'anyPositions':
          return true;
        case 'placedOrder': {
          if (placed?.id !== id || placed.result || !isFillRendered(what, find(what.symbol))) return false;
          const position = find(what.symbol) ?? { symbol: what.symbol, size: '0' };
          rendered = { position, renderedAt: Date.now() };
          // The caller that waits for the position ends this trace, together with the time of the toast.
          return false;
        }
        default:
          return false;
      }
    },
    onConfirm,
    () => rendered !== undefined,
  );
  if (!rendered || !placed) return;
  placed.result = rendered;
  placed.wake?.();
}

/** Without a known position before the order, the first update only supplies it. */
function isFillRendered(baseline: Baseline, position: PerpsPosition | undefined): boolean {
  const snapshot = position && describeSize(position);
  if (!baseline.isBaselinePending) return snapshot !== baseline.snapshot;
  baseline.snapshot = snapshot;
  baseline.isBaselinePending = false;
  return false;
}

const findPosition = (positions: readonly PerpsPosition[], wanted: string) =>
  positions.find(({ symbol }) => symbol === wanted);

const describeSize = ({ size, entryPrice }: PerpsPosition): string => `${size}|${entryPrice}`;

const toBaseline = (symbol: string, position: PerpsPosition | undefined): Baseline => ({
  symbol,
  isBaselinePending: false,
  ...(position && { snapshot: describeSize(position) }),
});

const describeTpsl = ({ takeProfitPrice, stopLossPrice, takeProfitOrders, stopLossOrders }: PerpsPosition): string => {
  const orders = [...(takeProfitOrders ?? []), ...(stopLossOrders ?? [])];
  const described = orders.map(({ orderId, triggerPrice, size }) => `${orderId}:${triggerPrice}:${size}`);
  return [takeProfitPrice, stopLossPrice, ...described].join('|');
};

/** The exchange may return a price with slightly different last digits. */
function orderPriceMatches(expected: string, actual: string | undefined): boolean {
  const [one, other] = [new BigNumber(expected), new BigNumber(actual ?? '')];
  if (!one.isFinite() || !other.isFinite()) return false;
  const scale = BigNumber.max(one.abs(), other.abs(), 1);
  return one.minus(other).abs().div(scale).isLessThanOrEqualTo(1e-8);
}
