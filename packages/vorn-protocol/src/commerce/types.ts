import type { Hex } from '@nembra/primitives';
import type { VornTypedData } from '../typedData';

// Raw amounts are whole numbers in a token's smallest unit, as decimal digits; times are ISO 8601 texts.

/** One token's part of an order's payment. */
export type VornPaymentLeg = {
  assetId: string;
  symbol: string;
  tokenAddress: Hex;
  decimals: number;
  amountRaw: string;
  valueUsdtRaw: string;
  priceUsdtRaw?: string;
  priceSource?: string;
  priceObservedAt?: string;
  collectionAddress: Hex;
  status?: string;
  txHash?: Hex;
  logIndex?: number;
  expiresAt?: string;
};

export type VornOrderQuote = {
  quoteId: string;
  wallet: Hex;
  amountUsdt: string;
  vornAmount: string;
  rateVersion: string;
  chainId: number;
  usdtToken: Hex;
  receivingAddress: Hex;
  expiresAt: string;
  paymentLegs: VornPaymentLeg[];
  powerUsdtRaw?: string;
  /** The share that is paid in WLD, of 10000. */
  splitBps?: number;
  quoteVersion?: string;
};

export type VornOrder = VornOrderQuote & {
  id: string;
  requestId?: string;
  status: string;
  paymentStatus?: string;
  paymentTxHash?: Hex;
  paymentLogIndex?: number;
  createdAt: string;
  updatedAt: string;
};

/** What a funded order has opened: the right to VORN that can be released bit by bit. */
export type VornPosition = {
  id: string;
  owner: Hex;
  orderId: string;
  kind: 'LEGACY' | 'POWER';
  powerUsdtRaw?: string;
  initialPrincipalUsdt: string;
  activePrincipalUsdt: string;
  reservedPrincipalUsdt: string;
  releasedPrincipalUsdt: string;
  initialVorn: string;
  releasedVorn: string;
  reservedVorn: string;
  status: string;
  fundedAt: string;
  createdAt: string;
};

export type VornPointsBalance = { wallet: Hex; available: string; reserved: string; lifetimeEarned: string };

/** Serves for one signature of its form, until its deadline in seconds since the epoch. */
export type VornSigningNonce = Pick<VornTypedData, 'primaryType' | 'domain' | 'types'> & {
  purpose: string;
  nonce: string;
  deadline: number;
  expiresAt: string;
  expiresIn: number;
};
export type VornPositionReleaseNonce = VornSigningNonce & { primaryType: 'PositionRelease' };
export type VornRedemptionNonce = VornSigningNonce & { primaryType: 'Redemption' };

export type VornPositionRelease = {
  id: string;
  positionId: string;
  owner: Hex;
  chainId: number;
  vornToken: Hex;
  vornFromAddress: Hex;
  vornAmount: string;
  principalAmountUsdt: string;
  vornRecipient: Hex;
  status: string;
  requestId: string;
  txHash?: Hex;
  createdAt: string;
};

export type VornClaimQuote = {
  quoteId: string;
  requestId: string;
  nonce: string;
  deadline: number;
  vornRecipient: Hex;
  pointsAmount: string;
  vornAmount: string;
  rateVersion: string;
  expiresAt: string;
  /** Its message is made here from the terms above, with the wallet as owner: it may be signed as it is. */
  typedData: VornTypedData;
};

export type VornClaimOrder = {
  id: string;
  quoteId: string;
  requestId: string;
  wallet: Hex;
  chainId: number;
  vornToken: Hex;
  vornFromAddress: Hex;
  pointsAmount: string;
  vornAmount: string;
  vornRecipient: Hex;
  rateVersion: string;
  expiresAt: string;
  status: string;
  txHash?: Hex;
  createdAt: string;
};

export type VornRedemptionQuote = {
  quoteId: string;
  wallet: Hex;
  chainId: number;
  vornToken: Hex;
  usdtToken: Hex;
  /** Where the wallet sends its VORN. */
  vornReceivingAddress: Hex;
  /** Where the USDT comes from. */
  uPayoutAddress: Hex;
  vornAmount: string;
  grossUsdt: string;
  feeUsdt: string;
  netUsdt: string;
  rateVersion: string;
  expiresAt: string;
};

/** What a redemption is created from, and what its signature covers. */
export type VornRedemptionAuthorization = Pick<
  VornRedemptionQuote,
  | 'quoteId'
  | 'vornReceivingAddress'
  | 'uPayoutAddress'
  | 'vornAmount'
  | 'grossUsdt'
  | 'feeUsdt'
  | 'netUsdt'
  | 'rateVersion'
> & { usdtRecipient: Hex; requestId: string; nonce: string; deadline: number };

export type VornRedemptionOrder = VornRedemptionQuote & {
  id: string;
  requestId?: string;
  vornSender: Hex;
  usdtRecipient: Hex;
  status: string;
  depositTxHash?: Hex;
  depositLogIndex?: number;
  depositReviewReason?: string;
  payoutTxHash?: Hex;
  payoutLogIndex?: number;
  payoutReviewReason?: string;
  refundTxHash?: Hex;
  refundLogIndex?: number;
  refundReviewReason?: string;
  createdAt: string;
};

/** A purchase that is paid with a plain transfer of USDT, where the programme has no exchange contract. */
export type VornWalletPurchase = {
  id: string;
  requestId: string;
  wallet: Hex;
  chainId: number;
  usdtToken: Hex;
  paymentAmount: string;
  vornAmount: string;
  settlementAddress: Hex;
  status: string;
  paymentTxHash?: Hex;
  paymentLogIndex?: number;
  deliveryTxHash?: Hex;
  createdAt: string;
  expiresAt: string;
};

export type VornAnnouncement = {
  /** Tells one text from the next; what was seen is remembered by it. */
  version: string;
  title: string;
  body: string;
  publishedAt: string;
  /** "COPY_URL", or any other text to open the address. */
  actionType?: string;
  actionLabel?: string;
  actionUrl?: string;
};
