/*
 * Picks the picture for a position in order of what is known about it: a perps logo, a token's
 * avatar by address, or an avatar made from the symbol alone. Spot positions then get a network
 * badge if their chain has one.
 */
import {
  type AvatarBaseSize,
  AvatarToken,
  BadgeNetwork,
  BadgeWrapper,
  pointsByAvatarSize,
} from '@nembra/design-system';
import type { Position } from '@nembra/social-controllers';
import { PerpsAssetLogo } from '~/components/UI/Perps';
import { TokenAvatar } from '~/components/UI/Tokens';
import { getPositionNetworkBadge, isPerpPosition } from '../utils/positions';
import { positionToQuickBuyTarget } from '../utils/quickBuyTarget';

type Props = { position: Position; size?: AvatarBaseSize };

/** The icon of a position's market or token, with a badge for its network. */
export function PositionAvatar({ position, size = 'lg' }: Props) {
  const { chain, tokenSymbol } = position;
  // Perps return here, without a network badge. Their logo takes a number, so the named size is
  // converted.
  if (isPerpPosition(position)) return <PerpsAssetLogo symbol={tokenSymbol} size={pointsByAvatarSize[size]} />;
  const badge = getPositionNetworkBadge(chain);
  const target = positionToQuickBuyTarget(position);
  // The avatar's own badge is turned off, as the wrapper below adds one.
  const picture = target ? (
    <TokenAvatar address={target.tokenAddress} chainId={target.chain} name={tokenSymbol} size={size} hasBadge={false} />
  ) : (
    <AvatarToken name={tokenSymbol} size={size} />
  );
  if (!badge) return picture;
  return <BadgeWrapper badge={<BadgeNetwork name={badge.name} src={badge.imageSource} />}>{picture}</BadgeWrapper>;
}
