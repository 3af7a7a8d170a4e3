import { FontWeight, layout, Text, TextColor, Touchable } from '@nembra/design-system';
import type { LayoutChangeEvent } from 'react-native';

export type TabProps = {
  label: string;
  /** The number of items in the tab, shown after the label. */
  count?: number;
  isActive: boolean;
  isDisabled?: boolean;
  onPress: () => void;
  onLayout?: (event: LayoutChangeEvent) => void;
  testID?: string;
};

export function Tab({ label, count, isActive, isDisabled, ...props }: TabProps) {
  const color = isDisabled ? TextColor.TextMuted : isActive ? TextColor.TextDefault : TextColor.TextAlternative;
  return (
    <Touchable
      {...props}
      accessibilityRole="tab"
      aria-selected={isActive}
      isDisabled={isDisabled}
      style={{
        minHeight: layout.touch + 8,
        paddingBottom: 8,
        justifyContent: 'center',
        borderRadius: 4,
        outlineOffset: -2,
      }}
    >
      <Text fontWeight={FontWeight.Medium} color={color} numberOfLines={1}>
        {label}
        {count === undefined ? null : <Text color={isDisabled ? color : TextColor.TextAlternative}>{` ${count}`}</Text>}
      </Text>
    </Touchable>
  );
}
