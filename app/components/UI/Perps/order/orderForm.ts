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

/** The contents of the order form. Numbers are strings with a decimal point, or '' if not set. */
export type PerpsOrderForm = {
  asset: string;
  direction: 'long' | 'short';
  type: PerpsOrderFormType;
  /** In dollars. */
  amount: string;
  /** The size in coins, if the user typed that instead of dollars. The amount then follows the price. */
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
  /** True for screens without take profit and stop loss. */
  hideTPSL?: boolean;
};

/** Identifies what the user asked for. The price is no part of it, nor the size in coins that follows from it. */
export function readWish({ amount, coins, ...form }: PerpsOrderForm): string {
  return JSON.stringify([coins ? { coins } : { amount }, form]);
}

const DEFAULT_LEVERAGE = 3;
const TYPES: readonly string[] = ['market', 'limit'];

/**
 * Returns the account's unsent form of this market if it is only minutes old, or else an empty form with the last
 * leverage.
 */
export function startOrderForm(
  {
    initialAsset = 'BTC',
    initialDirection = 'long',
    initialAmount,
    initialLeverage,
    existingPosition,
    hideTPSL = false,
  }: PerpsOrderFormStart,
  trader: string,
): PerpsOrderForm {
  const controller = getPerpsController();
  const saved = controller?.getPendingTradeConfiguration(initialAsset);
  const pending = saved?.trader === trader ? saved : {};
  const readText = (name: string) => (isDecimalAmount(pending[name]) ? String(pending[name]) : '');
  const isSameDirection = pending.direction === initialDirection;
  // The screen does not show the exits of an earlier form, so the user could not remove them.
  const hasExits = isSameDirection && !hideTPSL;
  const held = existingPosition?.leverage.value;
  const left = Number.isInteger(pending.leverage) ? Number(pending.leverage) : undefined;
  return {
    asset: initialAsset,
    direction: initialDirection,
    type: isKnownType(pending.type) ? pending.type : 'market',
    amount: initialAmount ?? readText('amount'),
    coins: initialAmount === undefined ? readText('coins') : '',
    leverage:
      initialLeverage ?? left ?? held ?? controller?.getTradeConfiguration(initialAsset)?.leverage ?? DEFAULT_LEVERAGE,
    limitPrice: isSameDirection ? readText('limitPrice') : '',
    triggerPrice: '',
    // A long's take profit price would mean a loss for a short.
    takeProfitPrice: hasExits ? readText('takeProfitPrice') : '',
    stopLossPrice: hasExits ? readText('stopLossPrice') : '',
    reduceOnly: false,
  };
}

const isKnownType = (type: unknown): type is 'market' | 'limit' => typeof type === 'string' && TYPES.includes(type);

/** Saves the form for a return of the same account within some minutes. */
export function keepOrderForm({ asset, ...form }: PerpsOrderForm, trader: string): void {
  const controller = getPerpsController();
  const hasFigures = Boolean(form.amount || form.limitPrice || form.takeProfitPrice || form.stopLossPrice);
  const isSimple = !isStrategyOrderType(form.type) && !isTriggerOrderType(form.type) && !form.reduceOnly;
  if (hasFigures && isSimple) controller?.savePendingTradeConfiguration(asset, { ...form, trader });
  else controller?.clearPendingTradeConfiguration(asset);
}
