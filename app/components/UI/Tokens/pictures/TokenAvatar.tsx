import { type AvatarBaseSize, AvatarToken, BadgeNetwork, BadgeWrapper } from '@nembra/design-system';
import { formatAddressToAssetId, readIpfsPath } from '@nembra/primitives';
import { memo } from 'react';
import { useSelector } from 'react-redux';
import { vornTokenLogos } from '~/images/vorn';
import { selectNetworkConfigurationByChainId } from '~/selectors/networkController';
import { selectIpfsGatewayUrl } from '~/selectors/preferencesController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { getNetworkBadgeSource } from '~/util/assets';
import { getVornWalletToken } from '~/util/vorn/wallet-tokens';
import { getFallbackAssetImageUrls } from './getFallbackAssetImageUrls';
import { useSmartImageFallback } from './useSmartImageFallback';

export type TokenAvatarProps = {
  address: string;
  /** Hex on EVM chains, CAIP-2 on others. */
  chainId: string;
  name: string;
  image?: string;
  size?: AvatarBaseSize;
  /** False when several tokens share one network badge. */
  hasBadge?: boolean;
};

/** A token's round image, with its network's square badge in the corner. */
export const TokenAvatar = memo(function TokenAvatar({
  address,
  chainId,
  name,
  image,
  size = 'lg',
  hasBadge = true,
}: TokenAvatarProps) {
  const networkName = useSelector((state: RootState) => selectNetworkConfigurationByChainId(state, chainId)?.name);
  // The image's server learns which tokens the user holds.
  const mayFetch = useSelector(selectBasicFunctionalityEnabled);
  const gatewayUrl = useSelector(selectIpfsGatewayUrl);
  const ipfsPath = image && readIpfsPath(image);
  const imageUrl = ipfsPath ? gatewayUrl && gatewayUrl + ipfsPath : image;
  // This image is bundled with the app, so no request is made.
  const ownLogo = vornTokenLogos.get(getVornWalletToken(formatAddressToAssetId(address, chainId) ?? '')?.symbol ?? '');
  const fetched = mayFetch ? [imageUrl, ...(getFallbackAssetImageUrls(chainId, address) ?? [])] : [];
  const uris = ownLogo ? [ownLogo] : fetched;
  const { source, onError, attempt } = useSmartImageFallback(
    [...new Set(uris)].flatMap((uri) => (uri ? [{ uri }] : [])),
  );

  const avatar = <AvatarToken key={attempt} name={name} src={source} size={size} onError={onError} />;
  if (!hasBadge) return avatar;
  const badge = <BadgeNetwork name={networkName ?? ''} src={getNetworkBadgeSource(chainId)} />;
  return <BadgeWrapper badge={badge}>{avatar}</BadgeWrapper>;
});
