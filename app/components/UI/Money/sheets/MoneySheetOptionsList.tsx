import { Icon, type IconName, IconSize, ListItem, Tag, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';

export type MoneySheetOption = {
  iconName: IconName;
  label: string;
  description?: string;
  onPress?: () => void;
  /** Announced, but not available yet. */
  isComingSoon?: boolean;
  isDisabled?: boolean;
  testID: string;
};

export function MoneySheetOptionsList({ options }: { options: readonly MoneySheetOption[] }) {
  const tw = useTailwind();
  return (
    <View>
      {options.map(({ iconName, label, description, onPress, isComingSoon, isDisabled = isComingSoon, testID }) => (
        <ListItem
          key={testID}
          startAccessory={<Icon name={iconName} size={IconSize.Lg} />}
          title={label}
          description={description}
          endAccessory={
            isComingSoon ? (
              <View style={tw('self-center')}>
                <Tag>{strings('money.sheets.coming_soon')}</Tag>
              </View>
            ) : undefined
          }
          isInteractive
          isDisabled={isDisabled}
          onPress={isDisabled ? undefined : onPress}
          testID={testID}
        />
      ))}
    </View>
  );
}
