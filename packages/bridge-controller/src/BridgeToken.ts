import type { CaipAssetType } from '@nembra/primitives';

/** The severity of a token's security check. */
export const SecurityDataType = {
  Info: 'Info',
  Benign: 'Benign',
  Verified: 'Verified',
  Warning: 'Warning',
  Spam: 'Spam',
  Malicious: 'Malicious',
} as const;
export type SecurityDataType = (typeof SecurityDataType)[keyof typeof SecurityDataType];

/** A token in the format of the swap screens. */
export type BridgeToken = {
  /** The zero address stands for a chain's coin. On non-EVM chains this is the asset's id. */
  address: string;
  /** A hex or CAIP-2 chain id. */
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
  /** Only for a token that represents an asset outside the chain, such as a share. */
  rwaData?: { instrumentType?: string; [detail: string]: unknown };
  securityData?: { type?: SecurityDataType; metadata?: { features?: { featureId?: string; type?: string }[] } };
};
