import { correctedNow, HttpError } from '@nembra/controller-host';
import type { Order } from '@nembra/on-ramp-sdk';
import { FIAT_ORDER_PROVIDERS, FIAT_ORDER_STATES, type FiatOrderState } from '~/constants/on-ramp';
import type { AggregatorFiatOrder, CustomIdData } from '~/reducers/fiatOrders';
import { SDK } from '../SDK';

const STATES: Readonly<Record<Order['status'], FiatOrderState>> = {
  UNKNOWN: FIAT_ORDER_STATES.PENDING,
  CREATED: FIAT_ORDER_STATES.CREATED,
  PENDING: FIAT_ORDER_STATES.PENDING,
  FAILED: FIAT_ORDER_STATES.FAILED,
  COMPLETED: FIAT_ORDER_STATES.COMPLETED,
  CANCELLED: FIAT_ORDER_STATES.CANCELLED,
  ID_EXPIRED: FIAT_ORDER_STATES.CANCELLED,
};

/** The lifetime of an id that does not contain its own expiry. */
const CUSTOM_ID_LIFETIME_MS = 24 * 3_600_000;

export function aggregatorOrderToFiatOrder(order: Order): AggregatorFiatOrder {
  return {
    id: order.id,
    provider: FIAT_ORDER_PROVIDERS.AGGREGATOR,
    createdAt: order.createdAt,
    amount: order.fiatAmount,
    fee: order.totalFeesFiat,
    cryptoAmount: order.cryptoAmount,
    currency: order.fiatCurrency.symbol,
    cryptocurrency: order.cryptoCurrency.symbol,
    network: order.cryptoCurrency.network.chainId,
    state: STATES[order.status],
    account: order.walletAddress,
    orderType: order.orderType,
    excludeFromPurchases: order.excludeFromPurchases,
    data: order,
  };
}

/** Requests the current state of an order. */
export async function processAggregatorOrder(order: AggregatorFiatOrder): Promise<AggregatorFiatOrder> {
  const answer = await readOrder(order);
  if (answer.id !== order.id || answer.orderType !== order.orderType) throw new Error('That is another order');
  // "UNKNOWN" means that the provider has temporarily lost the order.
  if (answer.status === 'UNKNOWN') return order;
  return { ...aggregatorOrderToFiatOrder(answer), account: order.account };
}

/** Looks for the order of a checkout whose end the app has not seen. */
export async function processCustomOrderIdData(customIdData: CustomIdData): Promise<[CustomIdData, Order | null]> {
  // The time is read before the request, so that an order that is paid in the last moment is still found.
  const hasExpired = correctedNow() > getExpiry(customIdData);
  const order = await readOrder(customIdData).catch((error) => {
    if (error?.cause instanceof HttpError && error.cause.httpStatus === 404) return null;
    throw error;
  });
  const isAbandoned = order ? order.status === 'ID_EXPIRED' : hasExpired;
  if (isAbandoned) return [{ ...customIdData, expired: true }, null];
  return [customIdData, order];
}

async function readOrder({ id, account, orderType }: Pick<CustomIdData, 'id' | 'account' | 'orderType'>) {
  const orders = await SDK.orders();
  return orderType === 'BUY' ? orders.getOrder(id, account) : orders.getSellOrder(id, account);
}

/** Such an id ends with a time in milliseconds. The random part before it may also contain the separator. */
function getExpiry({ id, createdAt }: CustomIdData): number {
  const expiry = Number(/\D(\d{13})$/.exec(id)?.[1]);
  return expiry >= createdAt ? expiry : createdAt + CUSTOM_ID_LIFETIME_MS;
}
