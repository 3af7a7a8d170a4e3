/*
 * Draws an avatar from up to two image addresses, with the asset's display name for when there is
 * no image. The fallback hook supplies the current source and receives load errors, and its
 * attempt serves as the avatar's key, so a new attempt mounts a fresh avatar. Some logos also get
 * a fixed light or dark ground, but only while there is an image.
 */
import { type AvatarBaseSize, AvatarToken, pointsByAvatarSize, themeColors } from '@nembra/design-system';
import { getPerpsDisplaySymbol } from '@nembra/perps-controller';
import { memo } from 'react';
import { useSelector } from 'react-redux';
import { useSmartImageFallback } from '~/components/UI/Tokens';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { ASSETS_REQUIRING_DARK_BG, ASSETS_REQUIRING_LIGHT_BG, getAssetIconUrls, K_PREFIX_ASSETS } from './assetIcons';

export type PerpsAssetLogoProps = {
  symbol: string;
  /** In points. */
  size?: number;
  testID?: string;
};

/** The logo of a market's asset, or its first letter if there is none. */
export const PerpsAssetLogo = memo(function PerpsAssetLogo({ symbol, size = 40, testID }: PerpsAssetLogoProps) {
  // The logo server could learn which markets the user trades, so basic functionality must be on.
  const mayFetch = useSelector(selectBasicFunctionalityEnabled);
  const urls = mayFetch ? getAssetIconUrls(symbol, K_PREFIX_ASSETS) : undefined;
  const { source, onError, attempt } = useSmartImageFallback(
    urls ? [{ uri: urls.primary }, { uri: urls.fallback }] : [],
  );
  return (
    <AvatarToken
      key={attempt}
      name={getPerpsDisplaySymbol(symbol)}
      src={source}
      size={toAvatarSize(size)}
      onError={onError}
      style={source && groundOf(symbol)}
      testID={testID}
    />
  );
});

/** The nearest avatar size. */
function toAvatarSize(points: number): AvatarBaseSize {
  const sizes = Object.entries(pointsByAvatarSize) as [AvatarBaseSize, number][];
  // The comparison is strict, so of two equally near sizes the earlier entry wins.
  return sizes.reduce((best, one) => (Math.abs(one[1] - points) < Math.abs(best[1] - points) ? one : best))[0];
}

function groundOf(symbol: string) {
  // The sets are searched by display symbol in upper case, not by the raw market symbol.
  const name = getPerpsDisplaySymbol(symbol).toUpperCase();
  if (ASSETS_REQUIRING_LIGHT_BG.has(name)) return LIGHT_GROUND;
  return ASSETS_REQUIRING_DARK_BG.has(name) ? DARK_GROUND : undefined;
}

/**
 * Taken from a fixed theme, so the ground stays light even while the app is dark.
 */
const LIGHT_GROUND = { backgroundColor: themeColors.light['background-default'] };
const DARK_GROUND = { backgroundColor: themeColors.dark['background-default'] };
