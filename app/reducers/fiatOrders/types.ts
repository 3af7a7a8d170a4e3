import type { Country, OnRampNetwork, Order } from '@nembra/on-ramp-sdk';
import type { RampsOrder, TransakDepositOrder } from '@nembra/ramps-controller';
import type { FiatOrderState } from '~/constants/on-ramp';

/** The order types as the flows write them. */
export const RampType = { BUY: 'buy', SELL: 'sell' } as const;
export type RampType = (typeof RampType)[keyof typeof RampType];

type Amount = number | string;

type CommonFields = {
  id: string;
  /** In milliseconds since the epoch. */
  createdAt: number;
  /** In fiat. */
  amount: Amount;
  fee: Amount;
  /** In whole units. */
  cryptoAmount?: Amount;
  currency: string;
  cryptocurrency: string;
  state: FiatOrderState;
  /** The address that receives or sends the tokens. */
  account: string;
  /** The chain id in the provider's format. */
  network: string;
  excludeFromPurchases?: boolean;
  /**
   * The `actionId` of the transaction that pays a sale. It is stored before the transaction is created, so that the
   * payment is found even if the app is killed in between.
   */
  sellActionId?: string;
  /** The hash of the transaction that has sent the sold tokens. */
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
/** An order of a provider that is no longer supported. */
export type FormerFiatOrder = CommonFields & {
  provider: 'WYRE' | 'WYRE_APPLE_PAY' | 'TRANSAK' | 'MOONPAY';
  orderType?: string;
  data?: unknown;
};
export type FiatOrder = AggregatorFiatOrder | RampsV2FiatOrder | DepositFiatOrder | FormerFiatOrder;

/** An order that may exist: its id was created before the provider's page was opened. */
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
