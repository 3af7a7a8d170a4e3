/*
 * Draws a small rounded label with an optional icon in front; the caller supplies the finished
 * text.
 */
import { FontWeight, Text, TextVariant, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';

type RewardsDiscountBadgeProps = { label: string; startIcon?: ReactNode; testID?: string };

/** A pill with a benefit of the membership, such as "VIP 2" or "-25 %". */
export function RewardsDiscountBadge({ label, startIcon, testID }: RewardsDiscountBadgeProps) {
  const tw = useTailwind();
  // The gap applies only between children, so a badge without an icon has no empty space before
  // its label.
  return (
    <View testID={testID} style={tw('flex-row items-center gap-1 rounded-full bg-muted px-2 py-0.5')}>
      {startIcon}
      <Text variant={TextVariant.BodyXs} fontWeight={FontWeight.Medium}>
        {label}
      </Text>
    </View>
  );
}
