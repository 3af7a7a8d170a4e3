import type { Hex } from '@nembra/primitives';

export type VornPaymentMode = 'WLD_ZELK' | 'WLD_VORN';

export type VornPaymentAsset = {
  assetId: string;
  symbol: string;
  tokenAddress: Hex;
  decimals: number;
  /** Raw USDT for one whole token. Only VORN's may have a point, and is then in whole USDT. */
  priceUsdtRaw: string;
  priceSource?: string;
  /** Where this asset's part of a payment is sent. */
  collectionAddress: Hex;
  codeHash?: Hex;
  enabled?: boolean;
  testOnly?: boolean;
};

export type VornPaymentRoute = {
  paymentMode: string;
  paymentAssets: VornPaymentAsset[];
  /** The share of an order that is paid in WLD, of 10000. */
  paymentSplitBps: number;
  paymentQuoteVersion: string;
};

export type VornTeamTier = { level: string; threshold?: string; rateNumerator?: string; rateDenominator?: string };
export type VornTeamRules = { teamTiers: VornTeamTier[] };

export type VornUsdtSettlementConfig = { tokenAddress: Hex; codeHash: Hex };

/** The fields of a route among these are the default route; a programme that takes USDT alone has none. */
export type VornPublicConfig = Partial<VornPaymentRoute> & {
  chainId: number;
  chainHex: Hex;
  network: string;
  /** What sign-in and profile reads name. */
  networkProfile: string;
  environment: string;
  vornToken: Hex;
  vornDecimals: number;
  vornCodeHash: Hex;
  vornPriceUsdt?: string;
  usdtToken: Hex;
  usdtDecimals: number;
  usdtCodeHash?: Hex;
  /** Where payments in USDT alone are sent. */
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
    /** In raw USDT. */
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
