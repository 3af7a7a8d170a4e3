import {
  FontWeight,
  Icon,
  IconColor,
  IconSize,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { View } from 'react-native';

/** One advantage in a list, with a check mark. */
export function CheckBullet({ text, testID }: { text: string; testID?: string }) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row items-center gap-1.5 self-start')} testID={testID}>
      <Icon name="Check" size={IconSize.Sm} color={IconColor.SuccessDefault} />
      <Text
        variant={TextVariant.BodySm}
        fontWeight={FontWeight.Medium}
        color={TextColor.SuccessDefault}
        twClassName="shrink"
      >
        {text}
      </Text>
    </View>
  );
}
