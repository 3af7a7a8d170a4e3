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
import { useRef } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { ICON_BY_TAB_BAR_ICON_KEY, LABEL_BY_TAB_BAR_ICON_KEY, type TabBarIconKey } from './constants';

/** Distance of the icon's centre from the top of the item. */
const ICON_MIDDLE = 30;

export type TabBarItemProps = { item: TabBarIconKey; isSelected: boolean; onPress: () => void; menu?: TabBarMenu };

/** Centre of an item's icon, in screen coordinates. */
export type ItemPlace = { x: number; y: number };

/** The menu that a long press opens. With `isAlone` there is no tab, and a normal press opens it too. */
export type TabBarMenu = { open: (place: ItemPlace) => void; isAlone: boolean };

export function TabBarItem({ item, isSelected, onPress, menu }: TabBarItemProps) {
  const tw = useTailwind();
  const view = useRef<View>(null);
  const openMenu = () =>
    view.current?.measureInWindow((x, y, width) => menu?.open({ x: x + width / 2, y: y + ICON_MIDDLE }));
  return (
    <Touchable
      accessibilityRole="tab"
      aria-selected={isSelected}
      ref={view}
      onPress={menu?.isAlone ? openMenu : onPress}
      onLongPress={menu && openMenu}
      testID={`tab-bar-item-${item}`}
      style={tw('flex-1 items-center gap-0.5 pt-2.5')}
    >
      {isSelected ? <View style={tw('absolute top-0 h-1.5 w-0.5 rounded-full bg-primary-default')} /> : null}
      <Icon
        name={ICON_BY_TAB_BAR_ICON_KEY[item]}
        size={IconSize.Lg}
        color={isSelected ? IconColor.IconDefault : IconColor.IconAlternative}
      />
      <View style={tw('-mx-1.5 self-stretch')}>
        <Text
          variant={TextVariant.BodyXs}
          fontWeight={FontWeight.Medium}
          color={isSelected ? TextColor.TextDefault : TextColor.TextAlternative}
          numberOfLines={1}
          // Five items share the width.
          maxFontSizeMultiplier={1.2}
          adjustsFontSizeToFit
          minimumFontScale={0.8}
          twClassName="text-center"
        >
          {strings(LABEL_BY_TAB_BAR_ICON_KEY[item])}
        </Text>
      </View>
    </Touchable>
  );
}
