import { BadgeWrapper, BadgeWrapperPosition, type BadgeWrapperProps } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';

export const BADGE_WRAPPER_BADGE_TEST_ID = 'badge-wrapper-badge';

export const BadgePosition = {
  TopRight: BadgeWrapperPosition.TopRight,
  BottomRight: BadgeWrapperPosition.BottomRight,
  BottomLeft: BadgeWrapperPosition.BottomLeft,
  TopLeft: BadgeWrapperPosition.TopLeft,
} as const;

export type BadgeContainerProps = {
  /** What the badge is about. */
  children: ReactNode;
  badgeElement: ReactNode;
  /** A corner, or points from the edges. */
  badgePosition?: BadgeWrapperProps['position'];
  style?: StyleProp<ViewStyle>;
};

/** Lays a badge over the corner of a picture. */
export default function BadgeContainer({ children, badgeElement, badgePosition, style }: BadgeContainerProps) {
  return (
    <BadgeWrapper
      badge={<View testID={BADGE_WRAPPER_BADGE_TEST_ID}>{badgeElement}</View>}
      position={badgePosition}
      style={style}
    >
      {children}
    </BadgeWrapper>
  );
}
