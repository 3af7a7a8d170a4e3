import { Icon, IconColor, IconSize, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';

export function Empty({ testID }: { testID: string }) {
  const tw = useTailwind();
  return (
    <View testID={testID} style={tw('items-center gap-2 px-6 pt-24')}>
      <Icon name="Notification" size={IconSize.Xl} color={IconColor.IconDefault} />
      <Text variant={TextVariant.HeadingMd} twClassName="pt-2 text-center">
        {strings('notifications.empty.title')}
      </Text>
      <Text color={TextColor.TextAlternative} twClassName="text-center">
        {strings('notifications.empty.message')}
      </Text>
    </View>
  );
}
