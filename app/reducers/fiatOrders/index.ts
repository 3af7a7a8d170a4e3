import { ACTIONS } from '~/actions/fiatOrders';
import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';
import type { CustomIdData, FiatOrder, FiatOrdersState } from './types';

export {
  type ActivationKey,
  type AggregatorFiatOrder,
  type CustomIdData,
  type DepositFiatOrder,
  type FiatOrder,
  type FiatOrdersState,
  type RampsV2FiatOrder,
  RampType,
} from './types';

type Action = CreatedActions<typeof import('~/actions/fiatOrders')>;

const initialFiatOrdersState: FiatOrdersState = {
  orders: [],
  customOrderIds: [],
  networks: [],
  selectedCountry: null,
  selectedRegionAgg: null,
  selectedRegionDeposit: null,
  selectedPaymentMethodAgg: null,
  selectedPaymentMethodDeposit: null,
  selectedCryptoCurrencyDeposit: null,
  getStartedAgg: false,
  getStartedSell: false,
  getStartedDeposit: false,
  authenticationUrls: [],
  activationKeys: [],
  hasAgreedTransakNativePolicy: false,
};

/** Orders that are not in the ramps controller, and the user's choices in the flows that create them. */
export const fiatOrdersReducer = createSliceReducer<FiatOrdersState, Action>(initialFiatOrdersState, {
  [ACTIONS.FIAT_ADD_ORDER]: ({ order }, { orders }) => ({
    orders: orders.some(({ id }) => id === order.id) ? replace(orders, order) : [order, ...orders],
  }),
  [ACTIONS.FIAT_UPDATE_ORDER]: ({ order }, { orders }) => ({ orders: replace(orders, order) }),
  [ACTIONS.FIAT_REMOVE_ORDER]: ({ id }, { orders }) => ({ orders: orders.filter((order) => order.id !== id) }),
  [ACTIONS.FIAT_RESET]: () => initialFiatOrdersState,

  [ACTIONS.FIAT_SET_COUNTRY]: ({ countryCode }) => ({ selectedCountry: countryCode }),
  [ACTIONS.FIAT_SET_REGION_AGG]: ({ region }) => ({ selectedRegionAgg: region }),
  [ACTIONS.FIAT_SET_REGION_DEPOSIT]: ({ regionCode }) => ({ selectedRegionDeposit: regionCode }),
  [ACTIONS.FIAT_SET_CRYPTO_CURRENCY_DEPOSIT]: ({ assetId }) => ({ selectedCryptoCurrencyDeposit: assetId }),
  [ACTIONS.FIAT_SET_PAYMENT_METHOD_DEPOSIT]: ({ paymentMethodId }) => ({
    selectedPaymentMethodDeposit: paymentMethodId,
  }),
  [ACTIONS.FIAT_SET_PAYMENT_METHOD_AGG]: ({ paymentMethodId }) => ({ selectedPaymentMethodAgg: paymentMethodId }),
  [ACTIONS.FIAT_SET_GETSTARTED_AGG]: ({ getStarted }) => ({ getStartedAgg: getStarted }),
  [ACTIONS.FIAT_SET_GETSTARTED_SELL]: ({ getStarted }) => ({ getStartedSell: getStarted }),
  [ACTIONS.FIAT_SET_GETSTARTED_DEPOSIT]: ({ getStarted }) => ({ getStartedDeposit: getStarted }),

  [ACTIONS.FIAT_ADD_CUSTOM_ID_DATA]: ({ customIdData }, { customOrderIds }) => ({
    customOrderIds: [...customOrderIds.filter(({ id }) => id !== customIdData.id), customIdData],
  }),
  [ACTIONS.FIAT_UPDATE_CUSTOM_ID_DATA]: ({ customIdData }, { customOrderIds }) => ({
    customOrderIds: customOrderIds.map((known: CustomIdData) => (known.id === customIdData.id ? customIdData : known)),
  }),
  [ACTIONS.FIAT_REMOVE_CUSTOM_ID_DATA]: ({ id }, { customOrderIds }) => ({
    customOrderIds: customOrderIds.filter((known) => known.id !== id),
  }),

  [ACTIONS.FIAT_ADD_AUTHENTICATION_URL]: ({ url }, { authenticationUrls }) => ({
    authenticationUrls: [...authenticationUrls.filter((known) => known !== url), url],
  }),
  [ACTIONS.FIAT_REMOVE_AUTHENTICATION_URL]: ({ url }, { authenticationUrls }) => ({
    authenticationUrls: authenticationUrls.filter((known) => known !== url),
  }),

  [ACTIONS.FIAT_ADD_ACTIVATION_KEY]: ({ key, label }, { activationKeys }) => ({
    activationKeys: [...activationKeys.filter((known) => known.key !== key), { key, label, active: true }],
  }),
  [ACTIONS.FIAT_UPDATE_ACTIVATION_KEY]: ({ activationKey }, { activationKeys }) => ({
    activationKeys: activationKeys.map((known) => (known.key === activationKey.key ? activationKey : known)),
  }),
  [ACTIONS.FIAT_REMOVE_ACTIVATION_KEY]: ({ key }, { activationKeys }) => ({
    activationKeys: activationKeys.filter((known) => known.key !== key),
  }),

  [ACTIONS.FIAT_UPDATE_NETWORKS]: ({ networks }) => ({ networks }),
  [ACTIONS.FIAT_SET_SELL_ACTION_ID]: ({ orderId, actionId }, { orders }) => ({
    orders: change(orders, orderId, { sellActionId: actionId, sellTxHash: undefined }),
  }),
  [ACTIONS.FIAT_SET_SELL_TX_HASH]: ({ orderId, txHash }, { orders }) => ({
    orders: change(orders, orderId, { sellTxHash: txHash }),
  }),
  [ACTIONS.FIAT_REMOVE_SELL_TX_HASH]: ({ orderId }, { orders }) => ({
    orders: change(orders, orderId, { sellTxHash: undefined }),
  }),
  [ACTIONS.FIAT_SET_HAS_AGREED_TRANSAK_NATIVE_POLICY]: ({ hasAgreed }) => ({
    hasAgreedTransakNativePolicy: hasAgreed,
  }),
});

/** Replaces the provider's data of an order, and keeps the fields that the wallet has added. */
function replace(orders: readonly FiatOrder[], newest: FiatOrder): FiatOrder[] {
  return orders.map((order) =>
    order.id === newest.id ? { ...newest, sellActionId: order.sellActionId, sellTxHash: order.sellTxHash } : order,
  );
}

const change = (
  orders: readonly FiatOrder[],
  orderId: string,
  noted: Pick<FiatOrder, 'sellActionId' | 'sellTxHash'>,
): FiatOrder[] => orders.map((order) => (order.id === orderId ? { ...order, ...noted } : order));
