/** Stored on people's phones, and the texts of the orders API. */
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

/** Tells whether an order in this status changes no more. */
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
  /** The on-ramp API's id; its last step is the provider's order code. A placeholder has none. */
  id?: string;
  /** The internal order code, by which an order is known in the wallet. */
  providerOrderId: string;
  provider?: RampsOrderProvider;
  /** Receives the crypto of a purchase, or sends that of a sale. */
  walletAddress: string;
  status: RampsOrderStatus;
  statusDescription?: string;
  orderType: string;
  createdAt: number;
  isOnlyLink?: boolean;
  success?: boolean;
  /** In whole units. Text where a number would not hold it exactly. */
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
  /** Empty until it is known. */
  txHash?: string;
  network?: { chainId: string; name: string };
  canBeUpdated?: boolean;
  idHasExpired?: boolean;
  excludeFromPurchases?: boolean;
  timeDescriptionPending?: string;
  pollingSecondsMinimum?: number;
  region?: string;
  /** The user has said that the transfer is under way. The provider may not know yet. */
  isPaymentSent?: boolean;
};

/** What the API tells of an order: what it leaves out is as it was before. */
export type RampsOrderAnswer = Partial<RampsOrder> & Pick<RampsOrder, 'status'>;

/** An order of which nothing is known but where to ask for it. */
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
