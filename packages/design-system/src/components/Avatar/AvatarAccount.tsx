/*
 * Draws a picture generated from an address as SVG paths inside the common avatar frame. The paths
 * lie on a grid of 8 by 8 that the view box scales to the avatar's size, so at 40 points one unit
 * is 5 points.
 */
import { memo, useMemo } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { AvatarBase, AvatarBaseShape, AvatarBaseSize, pointsByAvatarSize } from './AvatarBase';
import { AvatarAccountVariant, identiconOf } from './identicon';

export type AvatarAccountProps = {
  address: string;
  variant?: AvatarAccountVariant;
  size?: AvatarBaseSize;
  shape?: AvatarBaseShape;
  hasBorder?: boolean;
  twClassName?: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

/** An account's generated picture, always the same for an address. */
export const AvatarAccount = memo(function AvatarAccount({
  address,
  variant = AvatarAccountVariant.Nembricon,
  size = AvatarBaseSize.Lg,
  shape = AvatarBaseShape.Square,
  ...props
}: AvatarAccountProps) {
  // Generated again only for another address or variant; a new size just rescales the same paths.
  // Their order matters, since later ones are painted over earlier ones.
  const areas = useMemo(() => identiconOf(address, variant), [address, variant]);
  const side = pointsByAvatarSize[size];
  return (
    <AvatarBase {...props} size={size} shape={shape} aria-hidden importantForAccessibility="no-hide-descendants">
      <Svg width={side} height={side} viewBox="0 0 8 8">
        {areas.map(({ d, color }) => (
          <Path key={color + d} d={d} fill={color} />
        ))}
      </Svg>
    </AvatarBase>
  );
});
