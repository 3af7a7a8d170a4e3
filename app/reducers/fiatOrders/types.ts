import type { Country, OnRampNetwork, Order } from '@nembra/on-ramp-sdk';
import type { RampsOrder, TransakDepositOrder } from '@nembra/ramps-controller';
import type { FiatOrderState } from '~/constants/on-ramp';

/** `BUY` or `SELL`, in the words of the flows. */
export const RampType = { BUY: 'buy', SELL: 'sell' } as const;
export type RampType = (typeof RampType)[keyof typeof RampType];

type Amount = number | string;

type CommonFields = {
  id: string;
  /** In milliseconds since the epoch. */
  createdAt: number;
  /** Of money. */
  amount: Amount;
  fee: Amount;
  /** In whole units. */
  cryptoAmount?: Amount;
  currency: string;
  cryptocurrency: string;
  state: FiatOrderState;
  /** The address that receives or sends the crypto. */
  account: string;
  /** The chain's id as the provider writes it. */
  network: string;
  excludeFromPurchases?: boolean;
  /** The `actionId` of the transaction that pays a sale, known before it is made: a kill in between forgets nothing. */
  sellActionId?: string;
  /** The transaction by which the user has sent the crypto of a sale. */
  sellTxHash?: string;
  forceUpdate?: boolean;
};

export type AggregatorFiatOrder = CommonFields & {
  provider: 'AGGREGATOR';
  orderType: Order['orderType'];
  data: Order;
};
export type RampsV2FiatOrder = CommonFields & { provider: 'RAMPS_V2'; orderType: string; data: RampsOrder };
export type DepositFiatOrder = CommonFields & { provider: 'DEPOSIT'; orderType: 'DEPOSIT'; data: TransakDepositOrder };
/** Of a provider that takes no more orders. */
export type FormerFiatOrder = CommonFields & {
  provider: 'WYRE' | 'WYRE_APPLE_PAY' | 'TRANSAK' | 'MOONPAY';
  orderType?: string;
  data?: unknown;
};
export type FiatOrder = AggregatorFiatOrder | RampsV2FiatOrder | DepositFiatOrder | FormerFiatOrder;

/** An order that may be under way: its id was chosen before the provider's page was opened. */
export type CustomIdData = {
  id: string;
  /** The wallet's address for the order. */
  account: string;
  orderType: Order['orderType'];
  createdAt: number;
  expired: boolean;
};

export type ActivationKey = { key: string; label: string; active: boolean };

export type FiatOrdersState = {
  orders: readonly FiatOrder[];
  customOrderIds: readonly CustomIdData[];
  networks: readonly OnRampNetwork[];
  selectedCountry: string | null;
  selectedRegionAgg: Country | null;
  selectedRegionDeposit: string | null;
  selectedPaymentMethodAgg: string | null;
  selectedPaymentMethodDeposit: string | null;
  selectedCryptoCurrencyDeposit: string | null;
  getStartedAgg: boolean;
  getStartedSell: boolean;
  getStartedDeposit: boolean;
  authenticationUrls: readonly string[];
  activationKeys: readonly ActivationKey[];
  hasAgreedTransakNativePolicy: boolean;
};
