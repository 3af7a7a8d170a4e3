/*
 * Nests the providers for gestures, safe areas, theme, control words and back presses around the
 * app. The theme setting goes in at the top, and `FollowedTheme` below it reads the resulting
 * appearance for the components and the status bar. The phone frame and toaster sit inside all of
 * these except the back presses, which reach only the children.
 */
import type { ReactNode } from 'react';
import { StatusBar } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { type BackPresses, BackPressesContext } from './backPresses';
import { PhoneFrame } from './components/Screen/PhoneFrame';
import { ToasterOnFirstNeed } from './components/Toast/ToasterOnFirstNeed';
import { type ControlWords, ControlWordsProvider } from './controlWords';
import { useFontFaces } from './fonts/useFontFaces';
import type { AppThemeKey } from './theme/AppTheme';
import { ThemeProvider, ThemeSettingProvider, useAppTheme } from './theme/theme';

export type DesignSystemProviderProps = {
  /** The user's theme setting; the caller stores it. */
  themeSetting: AppThemeKey | undefined;
  /**
   * Without words no provider is mounted. Adding or removing them later changes the tree, so React
   * mounts the whole app anew and its local state is lost.
   */
  words?: ControlWords;
  /** The phone's back gesture or button, which closes sheets and dialogs. */
  backPresses?: BackPresses;
  children: ReactNode;
};

/** Provides what all components need; mount it once around the app. Nothing is drawn until the fonts are loaded. */
export function DesignSystemProvider({ themeSetting, words, backPresses, children }: DesignSystemProviderProps) {
  const hasFaces = useFontFaces();
  const frame = (
    <PhoneFrame>
      <BackPressesContext value={backPresses}>{hasFaces ? children : null}</BackPressesContext>
      <ToasterOnFirstNeed />
    </PhoneFrame>
  );
  return (
    <GestureHandlerRootView style={{ flex: 1 }}>
      <SafeAreaProvider>
        <ThemeSettingProvider setting={themeSetting}>
          <FollowedTheme>
            {words ? <ControlWordsProvider words={words}>{frame}</ControlWordsProvider> : frame}
          </FollowedTheme>
        </ThemeSettingProvider>
      </SafeAreaProvider>
    </GestureHandlerRootView>
  );
}

/**
 * A component of its own because `useAppTheme` has to run below `ThemeSettingProvider`; called in
 * `DesignSystemProvider`, it would run above it.
 */
function FollowedTheme({ children }: { children: ReactNode }) {
  const { themeAppearance } = useAppTheme();
  return (
    <ThemeProvider theme={themeAppearance}>
      <StatusBar barStyle={themeAppearance === 'dark' ? 'light-content' : 'dark-content'} />
      {children}
    </ThemeProvider>
  );
}
