import { FontWeight, Skeleton, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';

type StatCellProps = {
  label: string;
  value: string;
  isLoading?: boolean;
  valueColor?: TextColor;
  /** Shown to the right of the label. */
  suffix?: ReactNode;
  /** Shown to the right of the value. */
  valueSuffix?: ReactNode;
  testID?: string;
};

/** One figure about the member's standing. */
export function StatCell({
  label,
  value,
  isLoading = false,
  valueColor = TextColor.TextDefault,
  suffix,
  valueSuffix,
  testID,
}: StatCellProps) {
  const tw = useTailwind();
  return (
    <View style={tw('gap-0.5')}>
      <View style={tw('flex-row items-center gap-1')}>
        <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium} color={TextColor.TextAlternative}>
          {label}
        </Text>
        {isLoading ? null : suffix}
      </View>
      {isLoading ? (
        <Skeleton height={24} width={64} />
      ) : (
        <View style={tw('flex-row items-baseline gap-1')}>
          <Text fontWeight={FontWeight.Medium} color={valueColor} testID={testID}>
            {value}
          </Text>
          {valueSuffix}
        </View>
      )}
    </View>
  );
}

/** Shows a member's figures side by side, in as many rows as they need. */
export function StatRow({ children }: { children: ReactNode }) {
  const tw = useTailwind();
  return <View style={tw('flex-row flex-wrap justify-between gap-x-5 gap-y-3')}>{children}</View>;
}
