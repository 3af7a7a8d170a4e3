import type { BadgeOffsets } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useComponentSize } from '../../../hooks/useComponentSize';

export const BADGE_WRAPPER_BADGE_TEST_ID = 'badge-wrapper-badge';

export const BadgePosition = {
  TopRight: 'TopRight',
  BottomRight: 'BottomRight',
  BottomLeft: 'BottomLeft',
  TopLeft: 'TopLeft',
} as const;
export type BadgePosition = (typeof BadgePosition)[keyof typeof BadgePosition];

export const BadgeAnchorElementShape = { Circular: 'Circular', Rectangular: 'Rectangular' } as const;
export type BadgeAnchorElementShape = (typeof BadgeAnchorElementShape)[keyof typeof BadgeAnchorElementShape];

export type BadgeContainerProps = {
  /** The element that has the badge. */
  children: ReactNode;
  badgeElement: ReactNode;
  /** A corner, or the distances from the edges in points. */
  badgePosition?: BadgePosition | BadgeOffsets;
  anchorElementShape?: BadgeAnchorElementShape;
  style?: StyleProp<ViewStyle>;
};

/** The distance between a circle and the corner of its square, as a fraction of its height. */
const RIM_INSET = 0.14;

const EDGES = {
  TopRight: ['top', 'right'],
  BottomRight: ['bottom', 'right'],
  BottomLeft: ['bottom', 'left'],
  TopLeft: ['top', 'left'],
} as const;

/**
 * Centres a badge on the corner of a picture. The badge's container is as large as the picture, so the badge can scale
 * with it.
 */
export function BadgeContainer({
  children,
  badgeElement,
  badgePosition = BadgePosition.TopRight,
  anchorElementShape = BadgeAnchorElementShape.Circular,
  style,
}: BadgeContainerProps) {
  const { size, onLayout } = useComponentSize();
  const place =
    typeof badgePosition === 'string' ? atCorner(badgePosition, anchorElementShape, size?.height) : badgePosition;
  return (
    <View onLayout={onLayout} style={[{ alignSelf: 'flex-start' }, style]}>
      {children}
      <View testID={BADGE_WRAPPER_BADGE_TEST_ID} pointerEvents="none" style={[{ position: 'absolute' }, place]}>
        {badgeElement}
      </View>
    </View>
  );
}

function atCorner(position: BadgePosition, shape: BadgeAnchorElementShape, height = 0): ViewStyle {
  const inset = shape === BadgeAnchorElementShape.Circular ? height * RIM_INSET : 0;
  const [vertical, horizontal] = EDGES[position];
  return {
    [vertical]: inset - height / 2,
    [horizontal]: inset - height / 2,
    width: height,
    height,
    alignItems: 'center',
    justifyContent: 'center',
    opacity: height > 0 ? 1 : 0,
  };
}
