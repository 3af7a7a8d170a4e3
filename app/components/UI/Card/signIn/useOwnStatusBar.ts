import { AppThemeKey, useTheme } from '@nembra/design-system';
import { type NavigationProp, type ParamListBase, useNavigation } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import { StatusBar, type StatusBarStyle } from 'react-native';

type Navigation = NavigationProp<ParamListBase>;

/** A screen whose top has a colour of its own keeps the phone's signs legible there, and gives them back at its end. */
export function useOwnStatusBar(style: StatusBarStyle): void {
  const navigation = useNavigation<Navigation>();
  const { themeAppearance } = useTheme();
  const themeStyle = useRef<StatusBarStyle>('dark-content');
  themeStyle.current = themeAppearance === AppThemeKey.dark ? 'light-content' : 'dark-content';

  useEffect(() => {
    const apply = () => StatusBar.setBarStyle(style);
    apply();
    // Each screen that opens sets the theme's style, also one that only holds this one.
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
