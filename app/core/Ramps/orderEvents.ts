/*
 * Maps an order to the name and properties of its analytics event, without sending anything or
 * changing state. The payload of an ended order reuses the properties of the confirmed event and
 * adds the provider and, after a failure, a message. The failure of a headless order has its own
 * builder, which takes surface and region from the stored context. Amounts may come as strings and
 * leave as numbers.
 */
import { isTerminalOrderStatus, type RampsOrder, RampsOrderStatus } from '@nembra/ramps-controller';
import type { HeadlessOrderContext } from '~/reducers/headlessOrderContexts';
import type { AnalyticsProperties } from '~/util/analytics';
import type { RampEventName } from './trackEvent';

export type OrderAnalyticsContext = { rampType: string; rampSurface?: string; region?: string };

/**
 * Statuses without an entry have no event. Failed and IdExpired share one, so both count as
 * failures below.
 */
const EVENTS: Partial<Record<RampsOrder['status'], RampEventName>> = {
  [RampsOrderStatus.Completed]: 'RAMPS_TRANSACTION_COMPLETED',
  [RampsOrderStatus.Failed]: 'RAMPS_TRANSACTION_FAILED',
  [RampsOrderStatus.IdExpired]: 'RAMPS_TRANSACTION_FAILED',
  [RampsOrderStatus.Cancelled]: 'RAMPS_TRANSACTION_CANCELLED',
};

/**
 * Returns the event for an order that has ended. Undefined before that, because an early report would suppress the
 * final one.
 */
export function buildV2AnalyticsPayload(order: RampsOrder): [RampEventName, AnalyticsProperties] | undefined {
  const event = EVENTS[order.status];
  if (!event || !isTerminalOrderStatus(order.status)) return undefined;
  const hasFailed = event === 'RAMPS_TRANSACTION_FAILED';
  return [
    event,
    {
      ...buildRampsTransactionConfirmedParams(order, { rampType: 'UNIFIED_BUY_2' }),
      provider_onramp: order.provider?.name ?? '',
      ...(hasFailed && { error_message: order.statusDescription || 'transaction_failed' }),
    },
  ];
}

export function buildRampsTransactionConfirmedParams(
  order: RampsOrder,
  { rampType, rampSurface, region }: OrderAnalyticsContext,
): AnalyticsProperties {
  const { cryptoCurrency, fiatCurrency, network, paymentMethod, providerOrderId } = order;
  const totalFee = Number(order.totalFeesFiat);
  // Without a rate on the order, the rate is the amount paid less fees, divided by the crypto
  // received: (100 - 2.5) / 97.5 = 1. If nothing was received, or the amount is not a number,
  // `received > 0` is false and the rate is 0, which avoids a division by zero.
  const received = Number(order.cryptoAmount);
  // The conditional spreads leave a key out when its value is empty. `country` uses `??` instead,
  // so an empty region from the caller stays empty and does not fall back to the order's region.
  return {
    ramp_type: rampType,
    ...(rampSurface && { ramp_surface: rampSurface }),
    ...(providerOrderId && { provider_order_id: providerOrderId }),
    amount_source: Number(order.fiatAmount),
    amount_destination: received,
    exchange_rate: order.exchangeRate
      ? Number(order.exchangeRate)
      : received > 0
        ? (Number(order.fiatAmount) - totalFee) / received
        : 0,
    gas_fee: Number(order.networkFees ?? 0),
    processing_fee: Number(order.partnerFees ?? 0),
    total_fee: totalFee,
    payment_method_id: paymentMethod?.id ?? '',
    country: region ?? order.region ?? '',
    ...(region && { region }),
    chain_id: network?.chainId ?? '',
    currency_destination: cryptoCurrency?.assetId ?? '',
    currency_destination_symbol: cryptoCurrency?.symbol,
    currency_destination_network: network?.name,
    currency_source: fiatCurrency?.symbol ?? '',
  };
}

export function buildHeadlessTransactionFailedParams(
  order: RampsOrder,
  { rampSurface, region }: HeadlessOrderContext,
): AnalyticsProperties {
  const { providerOrderId } = order;
  // Unlike above, a rate that the order lacks is reported as 0 and not derived from the amounts.
  // An empty `statusDescription` also falls back to the fixed message, because of `||`.
  return {
    ramp_type: 'HEADLESS',
    ramp_surface: rampSurface,
    region,
    country: region,
    ...(providerOrderId && { provider_order_id: providerOrderId }),
    error_message: order.statusDescription || 'transaction_failed',
    provider_onramp: order.provider?.name ?? '',
    amount_source: Number(order.fiatAmount),
    amount_destination: Number(order.cryptoAmount),
    exchange_rate: Number(order.exchangeRate ?? 0),
    gas_fee: Number(order.networkFees ?? 0),
    processing_fee: Number(order.partnerFees ?? 0),
    total_fee: Number(order.totalFeesFiat),
    payment_method_id: order.paymentMethod?.id ?? '',
    chain_id: order.network?.chainId ?? '',
    currency_destination: order.cryptoCurrency?.assetId ?? '',
    currency_source: order.fiatCurrency?.symbol ?? '',
  };
}
