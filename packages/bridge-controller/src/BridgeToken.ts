import type { CaipAssetType } from '@nembra/primitives';

/** Verdicts on a token. */
export const SecurityDataType = {
  Info: 'Info',
  Benign: 'Benign',
  Verified: 'Verified',
  Warning: 'Warning',
  Spam: 'Spam',
  Malicious: 'Malicious',
} as const;
export type SecurityDataType = (typeof SecurityDataType)[keyof typeof SecurityDataType];

/** A token as the swap screens know it. */
export type BridgeToken = {
  /** The zero address stands for a chain's coin. Outside the EVM it is the asset's id. */
  address: string;
  /** Hex, or CAIP-2. */
  chainId: string;
  symbol: string;
  decimals: number;
  name?: string;
  image?: string;
  assetId?: CaipAssetType;
  /** In whole tokens. */
  balance?: string;
  balanceFiat?: string;
  tokenFiatAmount?: number;
  currencyExchangeRate?: number;
  accountType?: string;
  /** Of a token that stands for something outside the chains, such as a share. */
  rwaData?: { instrumentType?: string; [detail: string]: unknown };
  securityData?: { type?: SecurityDataType; metadata?: { features?: { featureId?: string; type?: string }[] } };
};
