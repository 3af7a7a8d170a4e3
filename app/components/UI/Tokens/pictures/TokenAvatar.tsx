import { type AvatarBaseSize, AvatarToken, BadgeNetwork, BadgeWrapper } from '@nembra/design-system';
import { CHAIN_IDS, formatChainIdToCaip, NATIVE_ASSETS } from '@nembra/primitives';
import { memo } from 'react';
import { useSelector } from 'react-redux';
import { selectNetworkConfigurationByChainId } from '~/selectors/networkController';
import { selectIpfsGatewayUrl } from '~/selectors/preferencesController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { getNetworkBadgeSource } from '~/util/assets';
import { getFallbackAssetImageUrls } from './getFallbackAssetImageUrls';
import { useSmartImageFallback } from './useSmartImageFallback';

export type TokenAvatarProps = {
  address: string;
  /** Hex for EVM chains, else CAIP-2. */
  chainId: string;
  name: string;
  image?: string;
  isNative?: boolean;
  size?: AvatarBaseSize;
  /** Off where several tokens share one badge. */
  hasBadge?: boolean;
};

/** A token's picture with that of its network in the corner, unless the two are the same. */
export const TokenAvatar = memo(function TokenAvatar({
  address,
  chainId,
  name,
  image,
  isNative,
  size = 'lg',
  hasBadge = true,
}: TokenAvatarProps) {
  const networkName = useSelector((state: RootState) => selectNetworkConfigurationByChainId(state, chainId)?.name);
  // Whoever serves the pictures learns which tokens the user holds.
  const mayFetch = useSelector(selectBasicFunctionalityEnabled);
  const gatewayUrl = useSelector(selectIpfsGatewayUrl);
  const ipfsPath = image?.match(/^ipfs:\/\/(?:ipfs\/)?(.+)$/)?.[1];
  const imageUrl = ipfsPath ? gatewayUrl && gatewayUrl + ipfsPath : image;
  const uris = mayFetch && !isNative ? [imageUrl, ...(getFallbackAssetImageUrls(chainId, address) ?? [])] : [];
  const { source, onError } = useSmartImageFallback([...new Set(uris)].flatMap((uri) => (uri ? [{ uri }] : [])));

  const network = getNetworkBadgeSource(chainId);
  const isEther = NATIVE_ASSETS[formatChainIdToCaip(chainId)]?.name === 'Ethereum';
  const coin = isEther ? getNetworkBadgeSource(CHAIN_IDS.MAINNET) : network;
  const avatar = <AvatarToken name={name} src={isNative ? coin : source} size={size} onError={onError} />;
  if (!hasBadge || (isNative && coin && coin === network)) return avatar;
  return <BadgeWrapper badge={<BadgeNetwork name={networkName ?? ''} src={network} />}>{avatar}</BadgeWrapper>;
});
