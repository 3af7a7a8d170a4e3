import { getPerpsDisplaySymbol, PERPS_CONSTANTS, type PerpsOrder } from '@nembra/perps-controller';
import { strings } from '~/locales/i18n';
import { formatOrderCardDate, formatPerpsFiat, PRICE_RANGES_UNIVERSAL } from '~/util/perps';
import { formatOrderLabel } from './orderDisplay';
import { inferTriggerConditionKey } from './orderRules';

export const readPrice = (text: string | undefined) => (Number(text) > 0 ? Number(text) : undefined);
const formatPrice = (price: number) => formatPerpsFiat(price, { ranges: PRICE_RANGES_UNIVERSAL });

/** The texts of an order's details page. */
export function getOrderDetailTexts(order: PerpsOrder, effectivePrice: number | undefined) {
  const { orderType, detailedOrderType, isTrigger, originalSize, size } = order;
  const orderPrice = readPrice(order.price);
  const isMarket = orderType === 'market' || /market/i.test(detailedOrderType ?? '') || orderPrice === undefined;
  const trigger = isTrigger ? readPrice(order.triggerPrice) : undefined;
  const condition = trigger && inferTriggerConditionKey(order);
  const write = (price: string | undefined) => {
    const value = readPrice(price);
    return value === undefined ? undefined : formatPrice(value);
  };
  return {
    orderTypeLabel: formatOrderLabel(order),
    originalSizeInUSDText: describeWorth(originalSize || size, effectivePrice),
    filledText:
      Number(order.filledSize) > 0
        ? strings('perps.order_details.filled_of', {
            filled: order.filledSize,
            size: `${originalSize || size} ${getPerpsDisplaySymbol(order.symbol)}`,
          })
        : undefined,
    dateString: formatOrderCardDate(order.timestamp),
    priceText: isMarket ? strings('perps.order_details.market') : formatPrice(orderPrice),
    triggerCondition: condition ? strings(condition, { price: formatPrice(trigger) }) : undefined,
    reduceOnlyText: strings(order.reduceOnly ? 'perps.order_details.yes' : 'perps.order_details.no'),
    takeProfitPriceText: write(order.takeProfitPrice),
    stopLossPriceText: write(order.stopLossPrice),
  };
}

function describeWorth(size: string, price: number | undefined): string {
  if (Number(size) === 0) return strings('perps.order.whole_position');
  return price === undefined ? PERPS_CONSTANTS.FallbackPriceDisplay : formatPerpsFiat(Math.abs(Number(size)) * price);
}
