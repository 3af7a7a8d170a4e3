import { AppThemeKey, useTheme } from '@nembra/design-system';
import { type NavigationProp, type ParamListBase, useNavigation } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import { StatusBar, type StatusBarStyle } from 'react-native';

type Navigation = NavigationProp<ParamListBase>;

/** Keeps the phone's status icons legible on a screen with a coloured top, and restores them afterwards. */
export function useOwnStatusBar(style: StatusBarStyle): void {
  const navigation = useNavigation<Navigation>();
  const { themeAppearance } = useTheme();
  const themeStyle = useRef<StatusBarStyle>('dark-content');
  themeStyle.current = themeAppearance === AppThemeKey.dark ? 'light-content' : 'dark-content';

  useEffect(() => {
    const apply = () => StatusBar.setBarStyle(style);
    apply();
    // Every screen that opens sets the theme's style, including the container of this one.
    const handleTransitionEnd = ({ data }: { data?: { closing?: boolean } }) => {
      if (data?.closing !== true) apply();
    };
    const ends: (() => void)[] = [];
    for (let one: Navigation | undefined = navigation; one; one = one.getParent<Navigation>()) {
      ends.push(one.addListener('transitionEnd' as never, handleTransitionEnd as never));
    }
    return () => {
      for (const end of ends) end();
      StatusBar.setBarStyle(themeStyle.current, true);
    };
  }, [navigation, style]);
}
