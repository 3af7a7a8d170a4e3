import type { Hex } from '@nembra/primitives';

export type VornPaymentMode = 'WLD_ZELK' | 'WLD_VORN';

export type VornPaymentAsset = {
  assetId: string;
  symbol: string;
  tokenAddress: Hex;
  decimals: number;
  /**
   * The price of one whole token in smallest units of USDT. Only VORN's price may have a decimal point, and is then
   * in whole USDT.
   */
  priceUsdtRaw: string;
  priceSource?: string;
  /** The address that receives this asset's part of a payment. */
  collectionAddress: Hex;
  codeHash?: Hex;
  enabled?: boolean;
  testOnly?: boolean;
};

export type VornPaymentRoute = {
  paymentMode: string;
  paymentAssets: VornPaymentAsset[];
  /** The share of an order that is paid in WLD, in basis points. */
  paymentSplitBps: number;
  paymentQuoteVersion: string;
};

export type VornTeamTier = { level: string; threshold?: string; rateNumerator?: string; rateDenominator?: string };
export type VornTeamRules = { teamTiers: VornTeamTier[] };

export type VornUsdtSettlementConfig = { tokenAddress: Hex; codeHash: Hex };

/** If the route's fields are set, they are the default route. A programme that accepts only USDT has none. */
export type VornPublicConfig = Partial<VornPaymentRoute> & {
  chainId: number;
  chainHex: Hex;
  network: string;
  /** Sent with sign-in and profile requests. */
  networkProfile: string;
  environment: string;
  vornToken: Hex;
  vornDecimals: number;
  vornCodeHash: Hex;
  vornPriceUsdt?: string;
  usdtToken: Hex;
  usdtDecimals: number;
  usdtCodeHash?: Hex;
  /** The address that receives payments in USDT only. */
  usdtCollectionAddress?: Hex;
  stakingAddress?: Hex;
  legacyStakingDisabled?: boolean;
  exchangeAddress?: Hex;
  paymentRoutes?: VornPaymentRoute[];
  paymentModes?: VornPaymentMode[];
  marketPrices?: Record<string, string>;
  settings: {
    ordersEnabled: boolean;
    claimsEnabled: boolean;
    redemptionsEnabled: boolean;
    invitationRequired: boolean;
    /** In smallest units of USDT. */
    limits?: { minOrderUsdt: string };
  };
  teamRules: VornTeamRules;
  accountingMode?: 'V5' | 'PRIVATE_POINTS';
  pointsEpoch?: string;
  pointDecimals?: number;
  dailyPoolVersion?: number;
  dailyPoolAddress?: Hex;
  businessEpoch?: string;
};
