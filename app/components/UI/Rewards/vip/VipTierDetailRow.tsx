/*
 * Puts a label and a finished text value on one line; the label shrinks, so a long one gives way
 * to the value.
 */
import { FontWeight, Text, TextColor, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';

type VipTierDetailRowProps = { label: string; value: string; testID?: string };

/**
 * The test id is on the value, not on the row.
 */
export function VipTierDetailRow({ label, value, testID }: VipTierDetailRowProps) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row items-center justify-between gap-4')}>
      <Text fontWeight={FontWeight.Medium} color={TextColor.TextAlternative} twClassName="shrink">
        {label}
      </Text>
      <Text fontWeight={FontWeight.Medium} testID={testID}>
        {value}
      </Text>
    </View>
  );
}
