import type { AvatarBaseSize } from '@nembra/design-system';
import { getHexEvmChainId, isCaipAssetType, parseCaipAssetType } from '@nembra/primitives';
import { TokenAvatar } from '~/components/UI/Tokens';
import { NATIVE_SWAPS_TOKEN_ADDRESS } from '~/constants/assets';
import { getTrendingTokenImageUrl } from '~/util/assets';

/** Image data of a token that a list knows only by its asset id. */
export function useTokenLogo(assetId: string): { address: string; chainId: string; image: string } {
  const image = getTrendingTokenImageUrl(assetId);
  if (!isCaipAssetType(assetId)) return { address: assetId, chainId: '', image };
  const { chainId, assetNamespace, assetReference } = parseCaipAssetType(assetId);
  const hexChainId = getHexEvmChainId(chainId);
  if (!hexChainId) return { address: assetId, chainId, image };
  return {
    address: assetNamespace === 'slip44' ? NATIVE_SWAPS_TOKEN_ADDRESS : assetReference,
    chainId: hexChainId,
    image,
  };
}

export function TrendingTokenLogo({
  assetId,
  symbol,
  size,
  hasBadge,
}: {
  assetId: string;
  symbol: string;
  size?: AvatarBaseSize;
  hasBadge?: boolean;
}) {
  return <TokenAvatar {...useTokenLogo(assetId)} name={symbol} size={size} hasBadge={hasBadge} />;
}
