import { isBitcoinChainId, isSolanaChainId } from '@nembra/bridge-controller';
import {
  BtcAccountType,
  type InternalAccount,
  isEvmAccountType,
  isValidHexAddress,
  SolAccountType,
} from '@nembra/primitives';

/** The kinds of chains whose assets can pay. */
export const AssetProtocol = { EVM: 'EVM', SOLANA: 'SOLANA', BITCOIN: 'BITCOIN' } as const;
export type AssetProtocol = (typeof AssetProtocol)[keyof typeof AssetProtocol];

type ProtocolConfig = {
  isAssetType(asset: { address?: string; chainId?: string } | undefined): boolean;
  isAccountType(account: Pick<InternalAccount, 'type'>): boolean;
};

/** Which assets and accounts belong to each kind of chain. */
export const PROTOCOL_CONFIG: Readonly<Record<AssetProtocol, ProtocolConfig>> = {
  [AssetProtocol.EVM]: {
    isAssetType: (asset) => isValidHexAddress(asset?.address ?? ''),
    isAccountType: ({ type }) => isEvmAccountType(type),
  },
  [AssetProtocol.SOLANA]: {
    isAssetType: (asset) => isSolanaChainId(asset?.chainId),
    isAccountType: ({ type }) => type === SolAccountType.DataAccount,
  },
  [AssetProtocol.BITCOIN]: {
    isAssetType: (asset) => isBitcoinChainId(asset?.chainId),
    isAccountType: ({ type }) => Object.values<string>(BtcAccountType).includes(type),
  },
};
