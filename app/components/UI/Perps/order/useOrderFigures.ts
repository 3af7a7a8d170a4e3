import {
  DECIMAL_PRECISION_CONFIG,
  getMaxOrderValue,
  getTriggerDirection,
  isLimitExecutionOrderType,
  PERPS_CONSTANTS,
  type PerpsPosition,
} from '@nembra/perps-controller';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import { formatPerpsFiat } from '~/util/perps';
import { useMinimumOrderAmount } from '../hooks/useMinimumOrderAmount';
import { usePerpsLineState } from '../hooks/usePerpsConnectionState';
import { usePerpsLiveAccount, usePerpsLivePositions } from '../hooks/usePerpsLiveAccount';
import { usePerpsMarketData } from '../hooks/usePerpsMarketData';
import { usePerpsMaxSlippage } from '../hooks/usePerpsMaxSlippage';
import { usePerpsOICap } from '../hooks/usePerpsOICap';
import { type PerpsOrderFees, usePerpsOrderFees } from '../hooks/usePerpsOrderFees';
import { usePerpsLivePrices } from '../hooks/usePerpsPrices';
import { usePerpsTopOfBook } from '../hooks/usePerpsTopOfBook';
import {
  canonicalizeOrderPrice,
  getMinimumAtWorstPrice,
  getWorthOfStep,
  writeInsufficientBalance,
} from '../maths/orderAmounts';
import { resolvePerpsMaxSlippageBps } from '../maths/slippage';
import { getPerpsOrderTpSlWarnings, type PerpsOrderTpSlWarnings } from '../maths/tpsl';
import { finalizeNumericTextInput } from '../pro/numericInput';
import { validateReduceOnlyOrder } from '../pro/reduceOnly';
import type { PerpsOrderForm } from './orderForm';
import { type ReckonedOrder, reckonOrder } from './reckonOrder';
import { getPromisedDollars, useOrdersOnTheirWay } from './useOrdersOnTheirWay';

/** A reason why the order cannot be placed. Forms may show some kinds, such as "margin", more prominently. */
export type PerpsOrderObstacle = {
  kind:
    | 'price'
    | 'rules'
    | 'market-full'
    | 'reduce-only'
    | 'margin'
    | 'limit-price'
    | 'trigger-price'
    | 'amount'
    | 'exits';
  message: string;
};

/** The order's figures at the current price, and the reasons why it cannot be placed. */
export type PerpsOrderFigures = ReckonedOrder & {
  /** The amount as text. It follows the price if the user typed coins. */
  dollars: string;
  /** The live price. Without one, no order can be placed. */
  marketPrice?: number;
  szDecimals: number;
  maxLeverage: number;
  /** The lowest leverage allowed: that of the open position, since less would use more of the balance. */
  leastLeverage: number;
  /** Whether the exchange has sent the market's rules. Until then `defaults` are used. */
  isMarketKnown: boolean;
  /** The open position in this market. */
  position?: PerpsPosition;
  liquidationPrice?: number;
  availableBalance: number;
  isBalanceKnown: boolean;
  minimumAmount: number;
  maxSlippageBps: number;
  fees: PerpsOrderFees;
  warnings: PerpsOrderTpSlWarnings;
  obstacles: readonly PerpsOrderObstacle[];
  /** True when the form is complete and nothing prevents the order. */
  canPlace: boolean;
};

export function useOrderFigures(
  form: PerpsOrderForm,
  { effectiveAvailableBalance, defaults }: { effectiveAvailableBalance?: number; defaults: OrderDefaults },
): PerpsOrderFigures {
  const { asset, direction, type, leverage } = form;
  const mask = useMask();
  const { isLive } = usePerpsLineState();
  const live = usePerpsLivePrices({ symbols: [asset], throttleMs: 500 })[asset];
  const { account } = usePerpsLiveAccount({ throttleMs: 500 });
  const { positions, isInitialLoading } = usePerpsLivePositions({ throttleMs: 500 });
  const position = positions.find(({ symbol }) => symbol === asset);
  const { marketData, isLoading: isMarketLoading } = usePerpsMarketData({ asset });
  const { minimumOrderAmount } = useMinimumOrderAmount({ asset });
  const { isAtCap } = usePerpsOICap(asset);
  const top = usePerpsTopOfBook({ symbol: asset });
  const { maxSlippageBps: chosenBps, maxSlippageSource } = usePerpsMaxSlippage();

  const szDecimals = marketData?.szDecimals ?? defaults.szDecimals ?? DECIMAL_PRECISION_CONFIG.FallbackSizeDecimals;
  const maxLeverage = marketData?.maxLeverage ?? defaults.maxLeverage ?? PERPS_CONSTANTS.DefaultMaxLeverage;
  // An outdated price is shown but cannot be used for an order.
  const marketPrice = isLive && Number(live?.price) > 0 ? Number(live?.price) : undefined;
  const limitPrice = canonicalizeOrderPrice(form.limitPrice, szDecimals);
  const triggerPrice = canonicalizeOrderPrice(form.triggerPrice, szDecimals);
  const isLimit = isLimitExecutionOrderType(type);
  const maxSlippageBps = resolvePerpsMaxSlippageBps({ orderType: type, maxSlippageBps: chosenBps, maxSlippageSource });
  const promised = getPromisedDollars(useOrdersOnTheirWay(asset));
  const availableBalance =
    effectiveAvailableBalance ?? Math.max(0, (Number(account?.spendableBalance) || 0) - promised);
  const isBalanceKnown = effectiveAvailableBalance !== undefined || account !== null;
  const reckoned = reckonOrder(form, {
    marketPrice: marketPrice ?? (Number(live?.price) || 0),
    bestBid: toFigure(top?.bestBid),
    bestAsk: toFigure(top?.bestAsk),
    szDecimals,
    maxLeverage,
    position,
    availableBalance,
    slippageBps: maxSlippageBps,
  });
  const { executionPrice, isMaker, size, worth, outcome, requiredMargin, maxAmount, hasExits } = reckoned;
  const fees = usePerpsOrderFees({ symbol: asset, orderType: isLimit ? 'limit' : 'market', isMaker, amount: worth });
  const minimumAmount = Math.max(
    // A size typed in coins needs no minimum step: its value, rounded up to a cent, would be refused.
    form.coins ? 0 : getWorthOfStep({ price: executionPrice, szDecimals }),
    getMinimumAtWorstPrice({ minimumOrderAmount, type, direction, slippageBps: maxSlippageBps }),
  );
  const warnings = getPerpsOrderTpSlWarnings({
    orderType: type,
    limitPrice,
    direction,
    takeProfitPrice: form.takeProfitPrice,
    stopLossPrice: form.stopLossPrice,
    // Exits protect what the order opens, not the remaining position on the other side.
    liquidationPrice: outcome?.opened ? outcome.liquidationPrice : undefined,
    marketPrice,
  });

  const amount = form.coins ? worth : Number(form.amount) || 0;
  const obstacles: PerpsOrderObstacle[] = [];
  const add = (kind: PerpsOrderObstacle['kind'], message: string) => obstacles.push({ kind, message });
  if (marketPrice === undefined) add('price', strings('perps.order.validation.no_price'));
  if (!marketData && !isMarketLoading) add('rules', strings('perps.order.validation.no_rules'));
  if (isAtCap && !form.reduceOnly && outcome?.opened !== 0)
    add('market-full', strings('perps.order.validation.market_full'));
  const { errorCode } = validateReduceOnlyOrder({ reduceOnly: form.reduceOnly, direction, orderSize: size, position });
  if (errorCode && !isInitialLoading) add('reduce-only', strings(`perps.order.reduce_only.${errorCode}`));
  const side = getTriggerSide(form);
  if (side && !triggerPrice) add('trigger-price', strings('perps.order.validation.trigger_price_required'));
  else if (side && marketPrice && (side === 'above') !== Number(triggerPrice) > marketPrice) {
    add('trigger-price', strings(`perps.order.validation.trigger_${side}`));
  }
  if (isLimit && !limitPrice) add('limit-price', strings('perps.order.validation.limit_price_required'));
  if (amount > 0 && amount < minimumAmount && !form.reduceOnly) {
    add('amount', strings('perps.order.validation.minimum_amount', { amount: formatPerpsFiat(minimumAmount) }));
  }
  const mostOfMarket = getMaxOrderValue(maxLeverage, type);
  if (amount > mostOfMarket) {
    add('amount', strings('perps.order.validation.maximum_amount', { amount: formatPerpsFiat(mostOfMarket) }));
  } else if (marketPrice !== undefined && isBalanceKnown && amount > maxAmount && !form.reduceOnly) {
    // Near the largest amount, the margin fits the balance, but not what the order takes besides.
    const withReserve = availableBalance + (amount - maxAmount) / leverage;
    const required = requiredMargin > availableBalance ? requiredMargin : withReserve;
    add('margin', writeInsufficientBalance({ required, available: availableBalance, mask }));
  }
  if (hasExits) for (const message of describeExits(warnings, direction)) add('exits', message);

  return {
    ...reckoned,
    dollars: form.coins && Number(size) > 0 ? finalizeNumericTextInput(worth.toFixed(2)) : form.amount,
    marketPrice,
    szDecimals,
    maxLeverage,
    leastLeverage: position?.leverage.type === 'isolated' ? position.leverage.value : 1,
    isMarketKnown: marketData !== null,
    position,
    liquidationPrice: outcome?.liquidationPrice,
    availableBalance,
    isBalanceKnown,
    minimumAmount,
    maxSlippageBps,
    fees,
    warnings,
    obstacles,
    canPlace:
      obstacles.length === 0 &&
      !(form.reduceOnly && isInitialLoading) &&
      amount > 0 &&
      Number(size) > 0 &&
      isBalanceKnown &&
      marketData !== null,
  };
}

/** The caller's values for the market, used until the exchange has sent its rules. */
export type OrderDefaults = { szDecimals?: number; maxLeverage?: number };

/** Where the trigger price must be. On the other side of the market price, the order would trigger at once. */
export function getTriggerSide({
  type,
  direction,
}: Pick<PerpsOrderForm, 'type' | 'direction'>): 'above' | 'below' | undefined {
  const trigger = getTriggerDirection(type);
  if (!trigger) return undefined;
  return (trigger === 'stop') === (direction === 'long') ? 'above' : 'below';
}

const toFigure = (text: string | number | undefined): number | undefined =>
  Number(text) > 0 ? Number(text) : undefined;

/** Messages for invalid exits. */
export function describeExits(warnings: PerpsOrderTpSlWarnings, direction: 'long' | 'short'): string[] {
  const isLong = direction === 'long';
  const [above, below] = [strings('perps.tpsl.above'), strings('perps.tpsl.below')];
  const writePriceType = (type: 'entry' | 'current') => strings(`perps.tpsl.price_types.${type}`);
  const [ofEntry, ofStop] = [writePriceType(warnings.tpslPriceType), writePriceType(warnings.stopLossPriceType)];
  const [ofProfit, ofLoss] = isLong ? [above, below] : [below, above];
  return [
    ...(warnings.doesStopLossRiskLiquidation
      ? [strings('perps.tpsl.stop_loss_order_view_warning', { direction: isLong ? below : above })]
      : []),
    ...(warnings.isTakeProfitPriceInvalid
      ? [strings('perps.tpsl.take_profit_wrong_side_warning', { direction: ofProfit, priceType: ofEntry })]
      : []),
    ...(warnings.isStopLossPriceInvalid
      ? [strings('perps.tpsl.stop_loss_wrong_side_warning', { direction: ofLoss, priceType: ofStop })]
      : []),
  ];
}
