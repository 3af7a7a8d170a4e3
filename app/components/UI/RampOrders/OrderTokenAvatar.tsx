import { AvatarToken, type AvatarTokenProps } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import { vornTokenLogos } from '~/images/vorn';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { getTrendingTokenImageUrl } from '~/util/assets';

type OrderToken = { symbol: string; assetId?: string };

export function OrderTokenAvatar({ symbol, assetId, size }: OrderToken & Pick<AvatarTokenProps, 'size'>) {
  const mayFetch = useSelector(selectBasicFunctionalityEnabled);
  const source = getTokenImageSource({ symbol, assetId: mayFetch ? assetId : undefined });
  return <AvatarToken name={symbol} src={source} size={size} />;
}

/** VORN tokens use an icon of the app, all others one from the icon service. */
export function getTokenImageSource({ symbol, assetId }: OrderToken): { uri: string } | undefined {
  const uri = vornTokenLogos.get(symbol.trim().toUpperCase()) ?? getTokenIconUrl(assetId);
  return uri ? { uri } : undefined;
}

export function getTokenIconUrl(assetId: string | undefined): string | undefined {
  if (!assetId) return undefined;
  return getTrendingTokenImageUrl(assetId.startsWith('eip155:') ? assetId.toLowerCase() : assetId);
}
