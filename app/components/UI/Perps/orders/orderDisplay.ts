/*
 * Turns orders and positions into the texts of their rows, and decides which orders a market's
 * screen lists. For that list, normalizeMarketDetailsOrders first adds rows for the exits attached
 * to orders that are not triggers, then drops the orders that close the whole position. The
 * generated rows are ordinary PerpsOrder objects marked isSynthetic, so the label and price
 * functions treat them like real ones. Amounts arrive as text and are compared as BigNumber with
 * small tolerances. Nothing is kept between calls.
 */
import { formatPerpsFiat, getPerpsDisplaySymbol, type PerpsOrder, type PerpsPosition } from '@nembra/perps-controller';
import { BigNumber } from 'bignumber.js';
import { strings } from '~/locales/i18n';
import { formatPercentage, formatPnl, PRICE_RANGES_MINIMAL_VIEW, PRICE_RANGES_UNIVERSAL } from '~/util/perps';
import { describeCoins, describeOrderSize } from './describeCoins';
import { getOrderPositionDirection } from './orderRules';

/**
 * In coins: a held size of 2 and an order for 2.000000001 count as equal, since they differ by
 * only 1e-9.
 */
const SIZE_TOLERANCE = 1e-8;
const PRICE_TOLERANCE = 1e-8;

/**
 * The word must be given in lower case, because only the text is converted. A missing text
 * contains nothing.
 */
const contains = (text: string | undefined, word: string) => text?.toLowerCase().includes(word) ?? false;
const isTriggerOrder = ({ isTrigger }: PerpsOrder) => isTrigger === true;
/**
 * Either field is enough: a "Stop Limit" order counts even if its orderType is "market".
 */
const isLimitLike = ({ orderType, detailedOrderType }: PerpsOrder) =>
  orderType === 'limit' || contains(detailedOrderType, 'limit');

/** Parses a positive number exactly. Undefined for anything else. */
function readPositive(text: string | undefined): BigNumber | undefined {
  // A missing text becomes NaN, which the next line rejects together with zero, negative and
  // infinite values.
  const value = new BigNumber(text ?? Number.NaN);
  return value.isFinite() && value.gt(0) ? value : undefined;
}

type PriceLabelKey = 'perps.order.trigger_price' | 'perps.order.limit_price' | 'perps.order.market_price';

/** The price to show in an order's row, and its label. */
export function resolveOrderDisplayPriceAndLabel(order: PerpsOrder): {
  priceValue: number | null;
  labelKey: PriceLabelKey;
} {
  // A trigger order without a usable trigger price falls through to its own price below. With
  // trigger "95" and price "90", the row shows 95.
  const triggerPrice = isTriggerOrder(order) ? readPositive(order.triggerPrice) : undefined;
  if (triggerPrice) return { priceValue: triggerPrice.toNumber(), labelKey: 'perps.order.trigger_price' };
  const price = readPositive(order.price)?.toNumber() ?? null;
  // A limit order whose price is missing or "0" gets the market label, so that the label agrees
  // with the null price.
  const isLimit = price !== null && isLimitLike(order);
  return { priceValue: price, labelKey: isLimit ? 'perps.order.limit_price' : 'perps.order.market_price' };
}

/**
 * For example "Limit long", "Long · Stop market" or "Closes short · Limit". The side comes first if the type is long.
 */
export function formatOrderLabel(order: PerpsOrder): string {
  const type = strings(getOrderTypeKey(order));
  // This is the side of the position, not of the order: a reduce-only sell closes a long, so it
  // gives "long".
  const direction = getOrderPositionDirection(order);
  const side = strings(`perps.market.${direction}_lowercase`);
  // Must come before the trigger check, or a reduce-only stop would be labelled as if it opened a
  // position.
  if (order.reduceOnly) return strings('perps.order.closing_label', { type, side });
  if (isTriggerOrder(order)) return `${strings(`perps.trade.${direction}`)} · ${type}`;
  return strings('perps.order.opening_label', { type, side });
}

function getOrderTypeKey(order: PerpsOrder) {
  const { detailedOrderType } = order;
  // The word "market" in the detailed type outweighs orderType: "Take Profit Market" with
  // orderType "limit" gives "market".
  const execution = isLimitLike(order) && !contains(detailedOrderType, 'market') ? 'limit' : 'market';
  if (!isTriggerOrder(order) || !detailedOrderType) return `perps.order.${execution}` as const;
  // Every trigger order with a detailed type that lacks "take profit" is named a stop.
  return `perps.order.${contains(detailedOrderType, 'take profit') ? 'take_profit' : 'stop'}_${execution}` as const;
}

/** Whether an order closes the whole position and is therefore shown on the position's card. */
export function isOrderAssociatedWithFullPosition(order: PerpsOrder, position: PerpsPosition | undefined): boolean {
  if (!order.reduceOnly) return false;
  // Decided before the position is looked at, so such an order counts even if no position is
  // passed.
  if (order.isPositionTpsl) return true;
  if (!position || order.symbol !== position.symbol) return false;
  const held = new BigNumber(position.size);
  // Closing a long takes a sell and closing a short a buy. An explicit false rules the order out
  // even if the sizes match; only an undefined flag leaves the decision to the size.
  if (order.side !== (held.gt(0) ? 'sell' : 'buy') || order.isPositionTpsl === false) return false;
  const size = readPositive(order.originalSize || order.size);
  // The held size is signed, hence abs: a position of "-2" matches a buy of "2", but not one of
  // "1.5".
  return size !== undefined && held.abs().minus(size).abs().lte(SIZE_TOLERANCE);
}

/** Adds rows after each order for the take profit and stop loss that it will place once filled. */
export function buildDisplayOrdersWithSyntheticTpsl(orders: readonly PerpsOrder[]): readonly PerpsOrder[] {
  if (orders.length === 0) return orders;
  // Grows as rows are added, so a later order can't add a row with an id that is already in the
  // list.
  const ids = new Set(orders.map(({ orderId }) => orderId));
  return orders.flatMap((order) => {
    // A trigger order is passed through alone, even if it has exit prices of its own.
    if (isTriggerOrder(order)) return [order];
    const exits = [buildExit(order, 'takeProfit'), buildExit(order, 'stopLoss')].filter((row) => row !== undefined);
    // A row is dropped if its id is taken or if a real order already represents it; otherwise the
    // same exit would be listed twice.
    const missing = exits.filter((row) => !ids.has(row.orderId) && !orders.some((real) => standsFor(real, row, order)));
    for (const { orderId } of missing) ids.add(orderId);
    return [order, ...missing];
  });
}

/**
 * The price and id entries name fields of the parent order. getOrderTypeKey later searches the
 * detailed type for "take profit", so changing that word would turn the label into a stop.
 */
const EXITS = {
  takeProfit: { price: 'takeProfitPrice', id: 'takeProfitOrderId', word: 'Take Profit', suffix: '-synthetic-tp' },
  stopLoss: { price: 'stopLossPrice', id: 'stopLossOrderId', word: 'Stop', suffix: '-synthetic-sl' },
} as const;

function buildExit(parent: PerpsOrder, kind: keyof typeof EXITS): PerpsOrder | undefined {
  const exit = EXITS[kind];
  // Without an argument, toFixed writes all digits and no exponent. An exit price of "0" gives
  // undefined, and thus no row.
  const price = readPositive(parent[exit.price])?.toFixed();
  const size = parent.originalSize || parent.size;
  if (!price || !size) return undefined;
  // A stop loss always trades at the market price and a take profit at a limit, whatever the order's own type.
  const isMarket = kind === 'stopLoss';
  // A buy of "2" with takeProfitPrice "110" becomes a reduce-only sell of "2" triggered at "110".
  // As isPositionTpsl is false, isOrderAssociatedWithFullPosition rejects the row and it stays in
  // the market's list.
  return {
    orderId: parent[exit.id]?.trim() || `${parent.orderId}${exit.suffix}`,
    parentOrderId: parent.orderId,
    symbol: parent.symbol,
    side: parent.side === 'buy' ? 'sell' : 'buy',
    orderType: isMarket ? 'market' : 'limit',
    detailedOrderType: `${exit.word} ${isMarket ? 'Market' : 'Limit'}`,
    price,
    triggerPrice: price,
    size,
    originalSize: size,
    remainingSize: size,
    filledSize: '0',
    status: 'open',
    timestamp: parent.timestamp,
    isTrigger: true,
    reduceOnly: true,
    isPositionTpsl: false,
    isSynthetic: true,
    ...(parent.providerId && { providerId: parent.providerId }),
  };
}

/** Whether an order on the exchange is the one that a generated row represents. */
function standsFor(real: PerpsOrder, row: PerpsOrder, parent: PerpsOrder): boolean {
  // The link may be recorded on either side: the exit names its parent, or the parent names the
  // exit's id.
  const isLinked =
    real.parentOrderId === parent.orderId || [parent.takeProfitOrderId, parent.stopLossOrderId].includes(real.orderId);
  if (real.isSynthetic || !isLinked || !real.reduceOnly || !isTriggerOrder(real)) return false;
  if (real.symbol !== row.symbol || real.side !== row.side) return false;
  // Compared as numbers, so "100" and "100.0" are the same trigger price.
  const [price, wanted] = [readPositive(real.triggerPrice), readPositive(row.triggerPrice)];
  return price !== undefined && wanted !== undefined && price.minus(wanted).abs().lte(PRICE_TOLERANCE);
}

/** The orders listed on a market's screen, without those shown on the position's card. */
export function normalizeMarketDetailsOrders({
  orders,
  existingPosition,
}: {
  orders: readonly PerpsOrder[];
  existingPosition: PerpsPosition | undefined;
}): PerpsOrder[] {
  // Filtering comes last because the matching needs the full list. If an exit on the position's
  // card were removed first, its generated twin would appear here.
  return buildDisplayOrdersWithSyntheticTpsl(orders).filter((order) =>
    shouldDisplayOrderInMarketDetailsOrders(order, existingPosition),
  );
}

export const shouldDisplayOrderInMarketDetailsOrders = (
  order: PerpsOrder,
  existingPosition: PerpsPosition | undefined,
): boolean => !isOrderAssociatedWithFullPosition(order, existingPosition);

export type ListDisplay = {
  title: string;
  description: string;
  valueText: string;
  subvalueText: string;
  subvalueColor: 'success-default' | 'error-default' | 'text-alternative';
};

/** The texts of a position's row. */
export function getPositionListDisplay(position: PerpsPosition): ListDisplay {
  // Sizes are signed; anything not above zero reads as short.
  const side = strings(Number(position.size) > 0 ? 'perps.market.long_lowercase' : 'perps.market.short_lowercase');
  const pnl = Number(position.unrealizedPnl);
  // The return on equity is a fraction: "0.05" is shown as 5 percent. A profit of exactly 0 takes
  // the success colour.
  return {
    title: `${getPerpsDisplaySymbol(position.symbol)} ${position.leverage.value}x ${side}`,
    description: describeCoins(position.size, position.symbol),
    valueText: formatPerpsFiat(position.positionValue, { ranges: PRICE_RANGES_MINIMAL_VIEW }),
    subvalueText: `${formatPnl(pnl)} (${formatPercentage(Number(position.returnOnEquity) * 100, 1)})`,
    subvalueColor: pnl < 0 ? 'error-default' : 'success-default',
  };
}

/** The texts of an order's row. */
export function getOrderListDisplay(order: PerpsOrder): ListDisplay {
  const { priceValue, labelKey } = resolveOrderDisplayPriceAndLabel(order);
  return {
    title: formatOrderLabel(order),
    description: describeOrderSize(order.originalSize, order.symbol),
    valueText:
      priceValue === null
        ? strings('perps.order.market')
        : formatPerpsFiat(priceValue, { ranges: PRICE_RANGES_UNIVERSAL }),
    subvalueText: strings(labelKey),
    subvalueColor: 'text-alternative',
  };
}
