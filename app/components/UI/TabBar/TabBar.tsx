import { useTailwind } from '@nembra/design-system';
import type { BottomTabBarProps } from '@react-navigation/bottom-tabs';
import { View } from 'react-native';
import { useDispatch } from 'react-redux';
import { setCurrentBottomNavRoute } from '~/actions/navigation';
import { TAB_BAR_HEIGHT, type TabBarIconKey } from './constants';
import { TabBarItem, type TabBarMenu } from './TabBarItem';

export type TabBarProps = Pick<BottomTabBarProps, 'state' | 'navigation' | 'insets'> & {
  /** The item of each tab, by route name. A tab without an item is opened from elsewhere. */
  items: Readonly<Record<string, TabBarIconKey | undefined>>;
  menus?: Readonly<Record<string, TabBarMenu | undefined>>;
};

export function TabBar({ state, navigation, insets, items, menus }: TabBarProps) {
  const tw = useTailwind();
  const dispatch = useDispatch();
  const select = (route: { key: string; name: string }) => {
    const { defaultPrevented } = navigation.emit({ type: 'tabPress', target: route.key, canPreventDefault: true });
    if (defaultPrevented) return;
    dispatch(setCurrentBottomNavRoute(route.name));
    navigation.navigate(route.name);
  };
  return (
    <View
      role="tablist"
      style={[
        tw('flex-row border-t border-muted bg-default'),
        { minHeight: TAB_BAR_HEIGHT, paddingBottom: Math.max(insets.bottom, 8) },
      ]}
    >
      {state.routes.map((route, index) => {
        const item = items[route.name];
        return item ? (
          <TabBarItem
            key={route.key}
            item={item}
            isSelected={index === state.index}
            onPress={() => select(route)}
            menu={menus?.[route.name]}
          />
        ) : null;
      })}
    </View>
  );
}
