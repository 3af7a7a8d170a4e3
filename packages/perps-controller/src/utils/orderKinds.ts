import type {
  PerpsOrderKind,
  PerpsStrategyOrderKind,
  PerpsTimeInForce,
  PerpsTriggerDirection,
  PerpsTriggerOrderKind,
} from '../types/orderKinds';
import type { PerpsOrder, PerpsTriggerOrder } from '../types/records';

type Kind = PerpsOrderKind | undefined;

const TRIGGERS: Readonly<
  Record<PerpsTriggerOrderKind, { direction: PerpsTriggerDirection; execution: 'market' | 'limit'; label: string }>
> = {
  stop_market: { direction: 'stop', execution: 'market', label: 'Stop Market' },
  stop_limit: { direction: 'stop', execution: 'limit', label: 'Stop Limit' },
  take_profit_market: { direction: 'take_profit', execution: 'market', label: 'Take Profit Market' },
  take_profit_limit: { direction: 'take_profit', execution: 'limit', label: 'Take Profit Limit' },
};

const STRATEGIES: readonly string[] = ['twap', 'scale', 'chase'] satisfies PerpsStrategyOrderKind[];

export function isTriggerOrderType(kind: Kind): kind is PerpsTriggerOrderKind {
  return kind !== undefined && Object.hasOwn(TRIGGERS, kind);
}

export function isStrategyOrderType(kind: Kind): kind is PerpsStrategyOrderKind {
  return kind !== undefined && STRATEGIES.includes(kind);
}

/** Whether an order protects a position. One that came with the order which opened it is bound to no position. */
export const isExitOrder = ({
  isPositionTpsl,
  isTrigger,
  reduceOnly,
}: Pick<PerpsOrder, 'isPositionTpsl' | 'isTrigger' | 'reduceOnly'>): boolean =>
  Boolean(isPositionTpsl || (isTrigger && reduceOnly));

/** Whether the order has a limit price of its own, at once or when it is triggered. */
export function isLimitExecutionOrderType(kind: Kind): boolean {
  return getTriggerExecution(kind) === 'limit';
}

/** How the order trades once it may. */
export function getTriggerExecution(kind: Kind): 'market' | 'limit' {
  if (isTriggerOrderType(kind)) return TRIGGERS[kind].execution;
  return kind === 'limit' ? 'limit' : 'market';
}

export function getTriggerDirection(kind: Kind): PerpsTriggerDirection | undefined {
  return isTriggerOrderType(kind) ? TRIGGERS[kind].direction : undefined;
}

/** The kind that the exchange's label names. */
export function adaptTriggerOrderTypeFromSDK(label: string | undefined): PerpsTriggerOrderKind | undefined {
  const kinds = Object.keys(TRIGGERS) as PerpsTriggerOrderKind[];
  return kinds.find((kind) => TRIGGERS[kind].label === label);
}

/** What a trigger price means for a position when the order's kind is not known. */
export function classifyTriggerDirection({
  triggerPrice,
  entryPrice,
  positionSize,
}: {
  triggerPrice: string | number;
  entryPrice: string | number;
  positionSize: string | number;
}): PerpsTriggerDirection | undefined {
  const gain = (Number(triggerPrice) - Number(entryPrice)) * Math.sign(Number(positionSize));
  if (!gain || !(Number(triggerPrice) > 0) || !(Number(entryPrice) > 0)) return undefined;
  return gain > 0 ? 'take_profit' : 'stop';
}

const TIMES_IN_FORCE = { GTC: 'Gtc', IOC: 'Ioc', ALO: 'Alo' } as const;

export function toSDKTimeInForce(timeInForce: PerpsTimeInForce | undefined): 'Gtc' | 'Ioc' | 'Alo' {
  return TIMES_IN_FORCE[timeInForce ?? 'GTC'];
}

/** Equal for equal lists. */
export function hashTriggerOrders(orders: readonly PerpsTriggerOrder[] | undefined): string {
  return (orders ?? [])
    .map((order) => [order.orderId, order.orderType ?? order.direction, order.triggerPrice, order.size].join(','))
    .join(';');
}
