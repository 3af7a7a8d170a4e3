/*
 * Lays out a label with its value, side by side by default, or stacked when the caller asks for it
 * or the user has enlarged the text.
 */
import { FontWeight, Text, TextColor, useIsTextEnlarged, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';

export type TokenDetailsListItemProps = {
  label: string;
  value?: string;
  /** Replaces the text value. */
  children?: ReactNode;
  /** Puts the value below its label, for long values. */
  isStacked?: boolean;
  style?: StyleProp<ViewStyle>;
};

export function TokenDetailsListItem({ label, value, children, isStacked, style }: TokenDetailsListItemProps) {
  const tw = useTailwind();
  // The hook stands first so that it runs on each render; behind isStacked, the && could skip it
  // and change the order of hooks.
  const isSideBySide = !useIsTextEnlarged() && !isStacked;
  return (
    <View style={[tw(isSideBySide ? 'flex-row items-center justify-between gap-4' : 'items-start gap-1'), style]}>
      <Text color={TextColor.TextAlternative}>{label}</Text>
      {children ?? (
        <Text fontWeight={FontWeight.Medium} twClassName={isSideBySide ? 'shrink text-right' : undefined}>
          {value}
        </Text>
      )}
    </View>
  );
}
