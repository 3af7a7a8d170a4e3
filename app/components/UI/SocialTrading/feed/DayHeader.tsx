import { FontWeight, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';

export function DayHeader({ label, isCompact = false }: { label: string; isCompact?: boolean }) {
  const tw = useTailwind();
  return (
    <View style={tw('px-6 pb-1', isCompact ? 'pt-1' : 'pt-4')}>
      <Text
        variant={TextVariant.BodySm}
        fontWeight={FontWeight.Medium}
        color={TextColor.TextAlternative}
        accessibilityRole="header"
      >
        {label}
      </Text>
    </View>
  );
}
