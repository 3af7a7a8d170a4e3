/** These values are stored on phones and used by the orders API: never change one. */
export const RampsOrderStatus = {
  /** The provider reports no usable status. */
  Unknown: 'UNKNOWN',
  /** A placeholder, until the provider knows the order. */
  Precreated: 'PRECREATED',
  Created: 'CREATED',
  Pending: 'PENDING',
  Failed: 'FAILED',
  Completed: 'COMPLETED',
  Cancelled: 'CANCELLED',
  IdExpired: 'ID_EXPIRED',
} as const;
export type RampsOrderStatus = (typeof RampsOrderStatus)[keyof typeof RampsOrderStatus];

const FINAL_STATUSES: ReadonlySet<string> = new Set([
  RampsOrderStatus.Completed,
  RampsOrderStatus.Failed,
  RampsOrderStatus.Cancelled,
  RampsOrderStatus.IdExpired,
]);

/** Whether an order in this status will not change any more. */
export function isTerminalOrderStatus(status: string | undefined): boolean {
  return status !== undefined && FINAL_STATUSES.has(status);
}

export type RampsOrderProvider = {
  id: string;
  name: string;
  environmentType?: string;
  description?: string;
  hqAddress?: string;
  links?: { name: string; url: string }[];
  logos?: { light: string; dark: string; height: number; width: number };
};

export type RampsOrderCurrency = { assetId?: string; symbol?: string; name?: string; decimals?: number };

/** One purchase or sale. Times are in milliseconds since the epoch. */
export type RampsOrder = {
  /** The on-ramp API's id, which ends in the provider's order code. A placeholder has none. */
  id?: string;
  /** The order's code inside the wallet: see `getInternalOrderCode`. */
  providerOrderId: string;
  provider?: RampsOrderProvider;
  /** The account that receives the bought crypto, or sends the sold crypto. */
  walletAddress: string;
  status: RampsOrderStatus;
  statusDescription?: string;
  orderType: string;
  createdAt: number;
  isOnlyLink?: boolean;
  success?: boolean;
  /** In whole units. A string if a number would not be exact. */
  cryptoAmount: number | string;
  fiatAmount: number;
  cryptoCurrency?: RampsOrderCurrency;
  fiatCurrency?: RampsOrderCurrency;
  exchangeRate?: number;
  networkFees?: number;
  partnerFees?: number;
  totalFeesFiat: number;
  paymentMethod?: { id: string; name?: string };
  providerOrderLink?: string;
  /** Empty until the transaction is known. */
  txHash?: string;
  network?: { chainId: string; name: string };
  canBeUpdated?: boolean;
  idHasExpired?: boolean;
  excludeFromPurchases?: boolean;
  timeDescriptionPending?: string;
  pollingSecondsMinimum?: number;
  region?: string;
  /** The user has confirmed the transfer. The provider may not have received this yet. */
  isPaymentSent?: boolean;
};

/** The API's answer about an order. Missing fields keep their earlier value. */
export type RampsOrderAnswer = Partial<RampsOrder> & Pick<RampsOrder, 'status'>;

/** An order that is known only by its code, provider and wallet. */
export function createPlaceholderOrder({
  code,
  providerCode,
  walletAddress,
  chainId = '',
}: {
  code: string;
  providerCode: string;
  walletAddress: string;
  chainId?: string;
}): RampsOrder {
  return {
    providerOrderId: code,
    provider: {
      id: providerCode,
      name: '',
      environmentType: '',
      description: '',
      hqAddress: '',
      links: [],
      logos: { light: '', dark: '', height: 0, width: 0 },
    },
    walletAddress,
    status: RampsOrderStatus.Precreated,
    orderType: 'buy',
    createdAt: Date.now(),
    isOnlyLink: false,
    success: false,
    cryptoAmount: 0,
    fiatAmount: 0,
    totalFeesFiat: 0,
    providerOrderLink: '',
    txHash: '',
    timeDescriptionPending: '',
    network: { chainId, name: '' },
    canBeUpdated: true,
    idHasExpired: false,
    excludeFromPurchases: false,
  };
}
