/*
 * Chooses the analytics event and its properties for an order's current state, and leaves the
 * sending to the caller. The order's provider decides who builds the payload. Aggregator and
 * deposit orders yield an event only when they are completed, failed or cancelled. For these two
 * nothing here remembers earlier reports, so the caller must ask only when the state has changed.
 */
import { FIAT_ORDER_PROVIDERS, FIAT_ORDER_STATES } from '~/constants/on-ramp';
import type { AggregatorFiatOrder, DepositFiatOrder, FiatOrder } from '~/reducers/fiatOrders';
import type { RootState } from '~/store/types';
import type { AnalyticsProperties } from '~/util/analytics';
import { buildV2AnalyticsPayload } from '../orderEvents';
import { hasEmittedTerminalOrderAnalytics } from '../terminalOrderAnalytics';
import type { RampEventName } from '../trackEvent';

type Payload = [RampEventName, AnalyticsProperties] | [undefined, undefined];

/**
 * One shared value for every case without an event, so it must not be modified.
 */
const NOTHING: Payload = [undefined, undefined];

/** Returns the event for an order's new state, or two undefined values if there is nothing to report. */
export function getOrderAnalyticsPayload(order: FiatOrder, state: RootState): Payload {
  switch (order.provider) {
    case FIAT_ORDER_PROVIDERS.AGGREGATOR:
      return getAggregatorAnalyticsPayload(order);
    // The mark is checked first and set by the caller after tracking, so that only one of the two
    // followers reports the end.
    case FIAT_ORDER_PROVIDERS.RAMPS_V2:
      // The ramps controller follows this order too, and may have reported it already.
      return hasEmittedTerminalOrderAnalytics(order.data) ? NOTHING : (buildV2AnalyticsPayload(order.data) ?? NOTHING);
    case FIAT_ORDER_PROVIDERS.DEPOSIT:
      return getDepositAnalyticsPayload(order, state);
    default:
      return NOTHING;
  }
}

export function getAggregatorAnalyticsPayload(order: AggregatorFiatOrder): Payload {
  const { amount, fee, cryptoAmount, currency, cryptocurrency, network, orderType, data } = order;
  const isBuy = orderType === 'BUY';
  // A purchase goes from fiat to crypto and a sale the other way, so source and destination swap.
  // The chain id stays on the crypto side.
  const base = {
    amount,
    order_type: orderType,
    payment_method_id: data.paymentMethod?.id,
    ...(isBuy
      ? {
          currency_source: currency,
          currency_destination: cryptocurrency,
          chain_id_destination: network,
          provider_onramp: data.provider?.name,
        }
      : {
          currency_source: cryptocurrency,
          currency_destination: currency,
          chain_id_source: network,
          provider_offramp: data.provider?.name,
        }),
  };
  switch (order.state) {
    case FIAT_ORDER_STATES.FAILED:
      return [isBuy ? 'ONRAMP_PURCHASE_FAILED' : 'OFFRAMP_PURCHASE_FAILED', base];
    case FIAT_ORDER_STATES.CANCELLED:
      return [isBuy ? 'ONRAMP_PURCHASE_CANCELLED' : 'OFFRAMP_PURCHASE_CANCELLED', base];
    case FIAT_ORDER_STATES.COMPLETED:
      // The rate is the fiat amount without fees per unit of crypto: an amount of 100 with a fee
      // of 2 for 49 units gives 98 / 49 = 2. Number() is applied because order amounts may be
      // strings.
      return [
        isBuy ? 'ONRAMP_PURCHASE_COMPLETED' : 'OFFRAMP_PURCHASE_COMPLETED',
        {
          ...base,
          total_fee: Number(fee),
          exchange_rate: (Number(amount) - Number(fee)) / Number(cryptoAmount),
          amount_in_usd: data.fiatAmountInUsd,
          ...(isBuy ? { crypto_out: cryptoAmount } : { fiat_out: amount }),
        },
      ];
    default:
      return NOTHING;
  }
}

function getDepositAnalyticsPayload(order: DepositFiatOrder, state: RootState): Payload {
  const events = {
    [FIAT_ORDER_STATES.COMPLETED]: 'RAMPS_TRANSACTION_COMPLETED',
    [FIAT_ORDER_STATES.FAILED]: 'RAMPS_TRANSACTION_FAILED',
    [FIAT_ORDER_STATES.CANCELLED]: 'RAMPS_TRANSACTION_CANCELLED',
  } as const;
  // The cast hides that other states, such as PENDING, have no entry. For them the lookup gives
  // undefined, which the next line handles.
  const event = events[order.state as keyof typeof events];
  if (!event) return NOTHING;
  return [
    event,
    {
      ramp_type: 'DEPOSIT',
      amount_source: Number(order.amount),
      amount_destination: Number(order.cryptoAmount ?? 0),
      total_fee: Number(order.fee),
      country: state.fiatOrders.selectedRegionDeposit ?? '',
      chain_id: order.network,
      currency_destination_symbol: order.cryptocurrency,
      currency_source: order.currency,
    },
  ];
}
