import { Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';

/** A label after an account's name that says where the account comes from. */
export function AccountTypeLabel({ label }: { label?: string }) {
  const tw = useTailwind();
  if (!label) return null;
  return (
    <View style={tw('ml-1 mt-0.5 rounded bg-alternative px-1.5')}>
      <Text variant={TextVariant.BodyXs} color={TextColor.TextAlternative} numberOfLines={1}>
        {label}
      </Text>
    </View>
  );
}
