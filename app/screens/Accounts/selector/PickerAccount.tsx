import {
  FontWeight,
  Icon,
  IconSize,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import type { StyleProp, ViewStyle } from 'react-native';
import { View } from 'react-native';

type PickerAccountProps = {
  accountName: string;
  accountAddressLabel?: string;
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

/** The selected account's name and address; a press opens the account list. */
export function PickerAccount({ accountName, accountAddressLabel, onPress, style, testID }: PickerAccountProps) {
  const tw = useTailwind();
  return (
    <Touchable
      onPress={onPress}
      testID={testID}
      accessibilityLabel={accountName}
      style={[tw('rounded-lg'), style, { flexDirection: 'row', borderWidth: 0 }]}
      pressedStyle={tw('bg-muted')}
    >
      <View style={tw('shrink items-center')}>
        <View style={tw('shrink flex-row items-center gap-2')}>
          <Text fontWeight={FontWeight.Medium} numberOfLines={1} twClassName="shrink">
            {accountName}
          </Text>
          <Icon name="ArrowDown" size={IconSize.Sm} />
        </View>
        {accountAddressLabel ? (
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {accountAddressLabel}
          </Text>
        ) : null}
      </View>
    </Touchable>
  );
}
