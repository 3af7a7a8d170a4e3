import type { Hex } from '@nembra/primitives';
import type { VornTypedData } from '../typedData';

// Raw amounts are integers in a token's smallest unit, as decimal strings; times are ISO 8601 strings.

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
  /** The share that is paid in WLD, in basis points. */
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

/** The VORN that a paid order gives the right to, which can be released in parts. */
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

/** Valid for one signature of its typed data, until its deadline in seconds since 1970. */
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
  /** The message is built from the quote's terms with the wallet as owner, so it may be signed unchanged. */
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
  /** The address to which the wallet sends its VORN. */
  vornReceivingAddress: Hex;
  /** The address that pays out the USDT. */
  uPayoutAddress: Hex;
  vornAmount: string;
  grossUsdt: string;
  feeUsdt: string;
  netUsdt: string;
  rateVersion: string;
  expiresAt: string;
};

/** The fields that create a redemption and that its signature covers. */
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

/** A purchase paid with a plain USDT transfer, for a programme without an exchange contract. */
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
  /** Identifies this text; the app stores it to remember which announcements were seen. */
  version: string;
  title: string;
  body: string;
  publishedAt: string;
  /** "COPY_URL" copies the URL; any other value opens it. */
  actionType?: string;
  actionLabel?: string;
  actionUrl?: string;
};
