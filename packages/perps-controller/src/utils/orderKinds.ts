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

/** Whether an order is an exit of a position. Exits placed with the opening order are not bound to the position. */
export const isExitOrder = ({
  isPositionTpsl,
  isTrigger,
  reduceOnly,
}: Pick<PerpsOrder, 'isPositionTpsl' | 'isTrigger' | 'reduceOnly'>): boolean =>
  Boolean(isPositionTpsl || (isTrigger && reduceOnly));

/** Whether the order has its own limit price, immediately or after its trigger. */
export function isLimitExecutionOrderType(kind: Kind): boolean {
  return getTriggerExecution(kind) === 'limit';
}

/** How the order is executed: at the market price or with a limit. */
export function getTriggerExecution(kind: Kind): 'market' | 'limit' {
  if (isTriggerOrderType(kind)) return TRIGGERS[kind].execution;
  return kind === 'limit' ? 'limit' : 'market';
}

export function getTriggerDirection(kind: Kind): PerpsTriggerDirection | undefined {
  return isTriggerOrderType(kind) ? TRIGGERS[kind].direction : undefined;
}

/** Converts the exchange's label to an order type. */
export function adaptTriggerOrderTypeFromSDK(label: string | undefined): PerpsTriggerOrderKind | undefined {
  const kinds = Object.keys(TRIGGERS) as PerpsTriggerOrderKind[];
  return kinds.find((kind) => TRIGGERS[kind].label === label);
}

/** Whether a trigger price is a take profit or a stop loss, when the order type is not known. */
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

/** A hash for comparing two lists of trigger orders. */
export function hashTriggerOrders(orders: readonly PerpsTriggerOrder[] | undefined): string {
  return (orders ?? [])
    .map((order) => [order.orderId, order.orderType ?? order.direction, order.triggerPrice, order.size].join(','))
    .join(';');
}
