import {
  isStrategyOrderType,
  isTriggerOrderType,
  type PerpsOrderKind,
  type PerpsPosition,
  type PerpsStrategyOrderKind,
} from '@nembra/perps-controller';
import { isDecimalAmount } from '@nembra/primitives';
import { getPerpsController } from '~/core/Perps';

export type PerpsOrderFormType = Exclude<PerpsOrderKind, PerpsStrategyOrderKind>;

/** What has been set up of an order. Figures are plain texts with a point, and empty where nothing is set. */
export type PerpsOrderForm = {
  asset: string;
  direction: 'long' | 'short';
  type: PerpsOrderFormType;
  /** In dollars. */
  amount: string;
  /** The size, where that was typed instead of the dollars: they follow its price then. */
  coins: string;
  leverage: number;
  limitPrice: string;
  triggerPrice: string;
  takeProfitPrice: string;
  stopLossPrice: string;
  reduceOnly: boolean;
};

export type PerpsOrderFormStart = {
  initialAsset?: string;
  initialDirection?: 'long' | 'short';
  initialAmount?: string;
  initialLeverage?: number;
  existingPosition?: PerpsPosition;
  /** The screen shows neither take profit nor stop loss. */
  hideTPSL?: boolean;
};

const DEFAULT_LEVERAGE = 3;
const TYPES: readonly string[] = ['market', 'limit'];

/** What was typed for this market and not sent a moment ago, or else an empty form with the leverage used last. */
export function startOrderForm({
  initialAsset = 'BTC',
  initialDirection = 'long',
  initialAmount,
  initialLeverage,
  existingPosition,
  hideTPSL = false,
}: PerpsOrderFormStart): PerpsOrderForm {
  const controller = getPerpsController();
  const pending = controller?.getPendingTradeConfiguration(initialAsset) ?? {};
  const readText = (name: string) => (isDecimalAmount(pending[name]) ? String(pending[name]) : '');
  const isSameDirection = pending.direction === initialDirection;
  // Nobody could see the exits of an earlier form there, or take them away.
  const hasExits = isSameDirection && !hideTPSL;
  const held = existingPosition?.leverage.value;
  const left = Number.isInteger(pending.leverage) ? Number(pending.leverage) : undefined;
  return {
    asset: initialAsset,
    direction: initialDirection,
    type: isKnownType(pending.type) ? pending.type : 'market',
    amount: initialAmount ?? readText('amount'),
    coins: '',
    leverage:
      initialLeverage ?? left ?? held ?? controller?.getTradeConfiguration(initialAsset)?.leverage ?? DEFAULT_LEVERAGE,
    limitPrice: isSameDirection ? readText('limitPrice') : '',
    triggerPrice: '',
    // What takes a profit from a long is a loss for a short.
    takeProfitPrice: hasExits ? readText('takeProfitPrice') : '',
    stopLossPrice: hasExits ? readText('stopLossPrice') : '',
    reduceOnly: false,
  };
}

const isKnownType = (type: unknown): type is 'market' | 'limit' => typeof type === 'string' && TYPES.includes(type);

/** Kept for who comes back within minutes. */
export function keepOrderForm({ asset, coins: _, ...form }: PerpsOrderForm): void {
  const controller = getPerpsController();
  const hasFigures = Boolean(form.amount || form.limitPrice || form.takeProfitPrice || form.stopLossPrice);
  const isSimple = !isStrategyOrderType(form.type) && !isTriggerOrderType(form.type) && !form.reduceOnly;
  if (hasFigures && isSimple) controller?.savePendingTradeConfiguration(asset, form);
  else controller?.clearPendingTradeConfiguration(asset);
}
