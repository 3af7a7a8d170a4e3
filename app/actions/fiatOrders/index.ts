import type { Country, OnRampNetwork } from '@nembra/on-ramp-sdk';
import type { ActivationKey, CustomIdData, FiatOrder } from '~/reducers/fiatOrders/types';

/** The types of the store's actions about ramp orders. */
export const ACTIONS = {
  FIAT_ADD_ORDER: 'FIAT_ADD_ORDER',
  FIAT_UPDATE_ORDER: 'FIAT_UPDATE_ORDER',
  FIAT_REMOVE_ORDER: 'FIAT_REMOVE_ORDER',
  FIAT_RESET: 'FIAT_RESET',
  FIAT_SET_COUNTRY: 'FIAT_SET_COUNTRY',
  FIAT_SET_REGION_AGG: 'FIAT_SET_REGION_AGG',
  FIAT_SET_REGION_DEPOSIT: 'FIAT_SET_REGION_DEPOSIT',
  FIAT_SET_CRYPTO_CURRENCY_DEPOSIT: 'FIAT_SET_CRYPTO_CURRENCY_DEPOSIT',
  FIAT_SET_PAYMENT_METHOD_DEPOSIT: 'FIAT_SET_PAYMENT_METHOD_DEPOSIT',
  FIAT_SET_PAYMENT_METHOD_AGG: 'FIAT_SET_PAYMENT_METHOD_AGG',
  FIAT_SET_GETSTARTED_AGG: 'FIAT_SET_GETSTARTED_AGG',
  FIAT_SET_GETSTARTED_SELL: 'FIAT_SET_GETSTARTED_SELL',
  FIAT_SET_GETSTARTED_DEPOSIT: 'FIAT_SET_GETSTARTED_DEPOSIT',
  FIAT_ADD_CUSTOM_ID_DATA: 'FIAT_ADD_CUSTOM_ID_DATA',
  FIAT_UPDATE_CUSTOM_ID_DATA: 'FIAT_UPDATE_CUSTOM_ID_DATA',
  FIAT_REMOVE_CUSTOM_ID_DATA: 'FIAT_REMOVE_CUSTOM_ID_DATA',
  FIAT_ADD_AUTHENTICATION_URL: 'FIAT_ADD_AUTHENTICATION_URL',
  FIAT_REMOVE_AUTHENTICATION_URL: 'FIAT_REMOVE_AUTHENTICATION_URL',
  FIAT_ADD_ACTIVATION_KEY: 'FIAT_ADD_ACTIVATION_KEY',
  FIAT_UPDATE_ACTIVATION_KEY: 'FIAT_UPDATE_ACTIVATION_KEY',
  FIAT_REMOVE_ACTIVATION_KEY: 'FIAT_REMOVE_ACTIVATION_KEY',
  FIAT_UPDATE_NETWORKS: 'FIAT_UPDATE_NETWORKS',
  FIAT_SET_SELL_ACTION_ID: 'FIAT_SET_SELL_ACTION_ID',
  FIAT_SET_SELL_TX_HASH: 'FIAT_SET_SELL_TX_HASH',
  FIAT_REMOVE_SELL_TX_HASH: 'FIAT_REMOVE_SELL_TX_HASH',
  FIAT_SET_HAS_AGREED_TRANSAK_NATIVE_POLICY: 'FIAT_SET_HAS_AGREED_TRANSAK_NATIVE_POLICY',
} as const;

export const addFiatOrder = (order: FiatOrder) => ({ type: ACTIONS.FIAT_ADD_ORDER, order }) as const;
/** Updates an order; does nothing if it has been removed. */
export const updateFiatOrder = (order: FiatOrder) => ({ type: ACTIONS.FIAT_UPDATE_ORDER, order }) as const;
export const removeFiatOrder = (order: Pick<FiatOrder, 'id'>) =>
  ({ type: ACTIONS.FIAT_REMOVE_ORDER, id: order.id }) as const;
/** Clears all orders and all choices of the buy and sell flows. */
export const resetFiatOrders = () => ({ type: ACTIONS.FIAT_RESET }) as const;

export const setFiatOrdersCountry = (countryCode: string | null) =>
  ({ type: ACTIONS.FIAT_SET_COUNTRY, countryCode }) as const;
export const setFiatOrdersRegionAgg = (region: Country | null) =>
  ({ type: ACTIONS.FIAT_SET_REGION_AGG, region }) as const;
export const setFiatOrdersRegionDeposit = (regionCode: string | null) =>
  ({ type: ACTIONS.FIAT_SET_REGION_DEPOSIT, regionCode }) as const;
export const setFiatOrdersCryptoCurrencyDeposit = (assetId: string | null) =>
  ({ type: ACTIONS.FIAT_SET_CRYPTO_CURRENCY_DEPOSIT, assetId }) as const;
export const setFiatOrdersPaymentMethodDeposit = (paymentMethodId: string | null) =>
  ({ type: ACTIONS.FIAT_SET_PAYMENT_METHOD_DEPOSIT, paymentMethodId }) as const;
export const setFiatOrdersPaymentMethodAgg = (paymentMethodId: string | null) =>
  ({ type: ACTIONS.FIAT_SET_PAYMENT_METHOD_AGG, paymentMethodId }) as const;

export const setFiatOrdersGetStartedAgg = (getStarted: boolean) =>
  ({ type: ACTIONS.FIAT_SET_GETSTARTED_AGG, getStarted }) as const;
export const setFiatOrdersGetStartedSell = (getStarted: boolean) =>
  ({ type: ACTIONS.FIAT_SET_GETSTARTED_SELL, getStarted }) as const;
export const setFiatOrdersGetStartedDeposit = (getStarted: boolean) =>
  ({ type: ACTIONS.FIAT_SET_GETSTARTED_DEPOSIT, getStarted }) as const;

export const addFiatCustomIdData = (customIdData: CustomIdData) =>
  ({ type: ACTIONS.FIAT_ADD_CUSTOM_ID_DATA, customIdData }) as const;
export const updateFiatCustomIdData = (customIdData: CustomIdData) =>
  ({ type: ACTIONS.FIAT_UPDATE_CUSTOM_ID_DATA, customIdData }) as const;
export const removeFiatCustomIdData = (customIdData: Pick<CustomIdData, 'id'>) =>
  ({ type: ACTIONS.FIAT_REMOVE_CUSTOM_ID_DATA, id: customIdData.id }) as const;

export const addAuthenticationUrl = (url: string) => ({ type: ACTIONS.FIAT_ADD_AUTHENTICATION_URL, url }) as const;
export const removeAuthenticationUrl = (url: string) =>
  ({ type: ACTIONS.FIAT_REMOVE_AUTHENTICATION_URL, url }) as const;

export const addActivationKey = (key: string, label = '') =>
  ({ type: ACTIONS.FIAT_ADD_ACTIVATION_KEY, key, label }) as const;
export const updateActivationKey = (activationKey: ActivationKey) =>
  ({ type: ACTIONS.FIAT_UPDATE_ACTIVATION_KEY, activationKey }) as const;
export const removeActivationKey = (key: string) => ({ type: ACTIONS.FIAT_REMOVE_ACTIVATION_KEY, key }) as const;

export const updateOnRampNetworks = (networks: readonly OnRampNetwork[]) =>
  ({ type: ACTIONS.FIAT_UPDATE_NETWORKS, networks }) as const;

/** Stores the `actionId` with which the payment for a sale is about to be created. */
export const setFiatSellActionId = (orderId: string, actionId: string) =>
  ({ type: ACTIONS.FIAT_SET_SELL_ACTION_ID, orderId, actionId }) as const;
export const setFiatSellTxHash = (orderId: string, txHash: string) =>
  ({ type: ACTIONS.FIAT_SET_SELL_TX_HASH, orderId, txHash }) as const;
export const removeFiatSellTxHash = (orderId: string) => ({ type: ACTIONS.FIAT_REMOVE_SELL_TX_HASH, orderId }) as const;

export const setHasAgreedTransakNativePolicy = (hasAgreed: boolean) =>
  ({ type: ACTIONS.FIAT_SET_HAS_AGREED_TRANSAK_NATIVE_POLICY, hasAgreed }) as const;
