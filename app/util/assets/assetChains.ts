import { NON_EVM_TESTNET_IDS } from '@nembra/multichain-network-controller';
import { type CaipChainId, CHAIN_IDS, getHexEvmChainId } from '@nembra/primitives';
import type { ImageSourcePropType } from 'react-native';
import { getNetworkImageSource, getTestNetImageByChainId, isTestNet } from '../networks';

/** Takes a chain id in either form. */
export function isWalletAssetTestNetwork(chainId: string): boolean {
  const id = getHexEvmChainId(chainId) ?? chainId;
  return id === CHAIN_IDS.OPTIMISM_SEPOLIA || isTestNet(id) || NON_EVM_TESTNET_IDS.includes(id as CaipChainId);
}

/** The picture in the corner of a token's own. */
export function getNetworkBadgeSource(chainId: string): ImageSourcePropType | undefined {
  return isTestNet(chainId) ? getTestNetImageByChainId(chainId) : getNetworkImageSource({ chainId });
}

/** A Stellar account must open a line of trust before it can hold an asset, so an empty one still has to be seen. */
export function isAssetSupportActivation(assetId: string): boolean {
  return /^stellar:[^/]+\/asset:/.test(assetId);
}
