import { NON_EVM_TESTNET_IDS } from '@nembra/multichain-network-controller';
import { type CaipChainId, CHAIN_IDS, getHexEvmChainId } from '@nembra/primitives';
import type { ImageSourcePropType } from 'react-native';
import { getNetworkImageSource, getTestNetImageByChainId, isTestNet } from '../networks';

/** Takes a hex or CAIP-2 chain id. */
export function isWalletAssetTestNetwork(chainId: string): boolean {
  const id = getHexEvmChainId(chainId) ?? chainId;
  return id === CHAIN_IDS.OPTIMISM_SEPOLIA || isTestNet(id) || NON_EVM_TESTNET_IDS.includes(id as CaipChainId);
}

/** The network's picture, shown in the corner of a token's icon. */
export function getNetworkBadgeSource(chainId: string): ImageSourcePropType | undefined {
  return isTestNet(chainId) ? getTestNetImageByChainId(chainId) : getNetworkImageSource({ chainId });
}

/**
 * A Stellar account must open a trust line before it can hold an asset, so the asset is listed even with a zero
 * balance.
 */
export function isAssetSupportActivation(assetId: string): boolean {
  return /^stellar:[^/]+\/asset:/.test(assetId);
}
