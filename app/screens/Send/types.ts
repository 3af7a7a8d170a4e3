import type { Hex } from '@nembra/primitives';
import type { TokenStandard } from '~/constants/tokens';

/** The asset to send. A `TokenI` of the token lists fits this type. */
export type SendAsset = {
  /** The token's contract; for a native coin, `getNativeTokenAddress`. */
  address: string;
  /** Hex for EVM chains. */
  chainId?: string;
  standard?: TokenStandard;
  decimals?: number;
  tokenId?: string;
  /** How many of an ERC-1155 token the sender holds, as decimal text. */
  ownedCount?: string;
  isNative?: boolean;
  isETH?: boolean;
  symbol?: string;
  name?: string;
  image?: string;
};

export const ChainType = {
  EVM: 'evm',
  SOLANA: 'solana',
  BITCOIN: 'bitcoin',
  TRON: 'tron',
  STELLAR: 'stellar',
} as const;
export type ChainType = (typeof ChainType)[keyof typeof ChainType];

export type PredefinedRecipient = {
  address: string;
  chainType: ChainType;
  /** The network that the recipient's payment link requests. */
  requestedChainId?: Hex;
};

/** Where a send was started. */
export const InitSendLocation = {
  AssetOverview: 'asset_overview',
  HomePage: 'home_page',
  NftDetails: 'nft_details',
  WalletActions: 'wallet_actions',
  QRScanner: 'qr_scanner',
  Deeplink: 'deeplink',
} as const;
export type InitSendLocation = (typeof InitSendLocation)[keyof typeof InitSendLocation];

export type SendParams = {
  location: InitSendLocation;
  asset?: SendAsset;
  predefinedRecipient?: PredefinedRecipient;
  /** The requested amount in whole units, as decimal text. The user can change it. */
  amount?: string;
};
