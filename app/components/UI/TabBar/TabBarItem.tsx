import {
  FontWeight,
  Icon,
  IconColor,
  IconSize,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { ICON_BY_TAB_BAR_ICON_KEY, LABEL_BY_TAB_BAR_ICON_KEY, type TabBarIconKey } from './constants';

export type TabBarItemProps = { item: TabBarIconKey; isSelected: boolean; onPress: () => void };

export function TabBarItem({ item, isSelected, onPress }: TabBarItemProps) {
  const tw = useTailwind();
  return (
    <Touchable
      accessibilityRole="tab"
      aria-selected={isSelected}
      onPress={onPress}
      testID={`tab-bar-item-${item}`}
      style={tw('flex-1 items-center gap-0.5 pt-2.5')}
    >
      {isSelected ? <View style={tw('absolute top-0 h-1.5 w-0.5 rounded-full bg-primary-default')} /> : null}
      <Icon
        name={ICON_BY_TAB_BAR_ICON_KEY[item]}
        size={IconSize.Lg}
        color={isSelected ? IconColor.IconDefault : IconColor.IconAlternative}
      />
      <Text
        variant={TextVariant.BodyXs}
        fontWeight={FontWeight.Medium}
        color={isSelected ? TextColor.TextDefault : TextColor.TextAlternative}
        numberOfLines={1}
      >
        {strings(LABEL_BY_TAB_BAR_ICON_KEY[item])}
      </Text>
    </Touchable>
  );
}
