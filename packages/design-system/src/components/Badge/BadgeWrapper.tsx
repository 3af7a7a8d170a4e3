/*
 * Lays a badge over its child by absolute positioning inside a relative box. The position is
 * either a named corner, looked up in a table, or the caller's own distances from the edges.
 */
import type { ReactNode } from 'react';
import { View, type ViewProps, type ViewStyle } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';

export const BadgeWrapperPosition = {
  TopRight: 'top-right',
  BottomRight: 'bottom-right',
  BottomLeft: 'bottom-left',
  TopLeft: 'top-left',
} as const;
export type BadgeWrapperPosition = (typeof BadgeWrapperPosition)[keyof typeof BadgeWrapperPosition];

/** The distance from the edges in points; a negative one reaches beyond the edge. */
export type BadgeOffsets = Pick<ViewStyle, 'top' | 'right' | 'bottom' | 'left'>;

/**
 * Each corner sets just its two edges, so the badge keeps its own size and reaches 4 points beyond
 * both.
 */
const OFFSETS: Record<BadgeWrapperPosition, BadgeOffsets> = {
  'top-right': { top: -4, right: -4 },
  'bottom-right': { bottom: -4, right: -4 },
  'bottom-left': { bottom: -4, left: -4 },
  'top-left': { top: -4, left: -4 },
};

export type BadgeWrapperProps = ViewProps & {
  children: ReactNode;
  badge: ReactNode;
  position?: BadgeWrapperPosition | BadgeOffsets;
  twClassName?: string;
};

/** Places a badge over a corner of its child. */
export function BadgeWrapper({
  children,
  badge,
  position = BadgeWrapperPosition.BottomRight,
  twClassName,
  style,
  ...props
}: BadgeWrapperProps) {
  const tw = useTailwind();
  // `self-start` stops a column parent from stretching the box, which would move its corners away
  // from the child's.
  return (
    <View {...props} style={[tw('relative self-start', twClassName), style]}>
      {children}
      <View style={[tw('absolute'), typeof position === 'string' ? OFFSETS[position] : position]}>{badge}</View>
    </View>
  );
}
