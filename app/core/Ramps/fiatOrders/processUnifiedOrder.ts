/*
 * Asks the ramps controller for one order and returns a copy with the amounts, symbols, state and
 * data of the answer. Fields that are not replaced, such as the id and the account, stay as
 * stored, so the caller still finds the order under its old id.
 */
import { type RampsOrder, RampsOrderStatus } from '@nembra/ramps-controller';
import { FIAT_ORDER_STATES, type FiatOrderState } from '~/constants/on-ramp';
import { EngineHolder } from '~/core/Engine/holder';
import type { RampsV2FiatOrder } from '~/reducers/fiatOrders';

const STATES: Readonly<Record<RampsOrder['status'], FiatOrderState>> = {
  [RampsOrderStatus.Unknown]: FIAT_ORDER_STATES.PENDING,
  [RampsOrderStatus.Precreated]: FIAT_ORDER_STATES.CREATED,
  [RampsOrderStatus.Created]: FIAT_ORDER_STATES.CREATED,
  [RampsOrderStatus.Pending]: FIAT_ORDER_STATES.PENDING,
  [RampsOrderStatus.Failed]: FIAT_ORDER_STATES.FAILED,
  [RampsOrderStatus.Completed]: FIAT_ORDER_STATES.COMPLETED,
  [RampsOrderStatus.Cancelled]: FIAT_ORDER_STATES.CANCELLED,
  [RampsOrderStatus.IdExpired]: FIAT_ORDER_STATES.CANCELLED,
};

/** Requests the state of an order that was stored here before the ramps controller existed, from the on-ramp API. */
export async function processUnifiedOrder(order: RampsV2FiatOrder): Promise<RampsV2FiatOrder> {
  const { RampsController } = EngineHolder.context;
  const providerCode = order.data.provider?.id ?? '';
  // An empty providerOrderId also falls back to the order's id, which ?? would not do.
  const data = await RampsController.getOrder(providerCode, order.data.providerOrderId || order.id, order.account);
  // Without this line, STATES would turn a known state back into PENDING.
  if (data.status === RampsOrderStatus.Unknown) return order;
  return {
    ...order,
    amount: data.fiatAmount,
    fee: data.totalFeesFiat,
    cryptoAmount: data.cryptoAmount,
    currency: data.fiatCurrency?.symbol ?? order.currency,
    cryptocurrency: data.cryptoCurrency?.symbol ?? order.cryptocurrency,
    state: STATES[data.status],
    data,
  };
}
