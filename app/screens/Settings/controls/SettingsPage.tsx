/*
 * Frames a settings page with a back button, a title and evenly spaced content, and lends that
 * content a way to draw above the page. The overlay hook gives an element and a show function: the
 * function goes down to the settings through context, and the element is rendered here, outside
 * the scrolling screen.
 */
import { Screen, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { createContext, type ReactNode, type Ref, useContext } from 'react';
import { type ScrollView, View } from 'react-native';
import { type Overlay, useOverlay } from '~/component-library/components/Select/OptionPickerSheet';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';

/**
 * The default throws only when it is called, so a setting outside a page still renders and fails
 * at the moment it tries to open something.
 */
const OverlayContext = createContext<(overlay: Overlay) => void>(() => {
  throw new Error('A setting must stand in a SettingsPage');
});

/** Lets a setting show a sheet or a dialog over the whole page, which is not possible from inside the scroll view. */
export const useShowOverlay = () => useContext(OverlayContext);

export type SettingsPageProps = {
  title: string;
  children: ReactNode;
  scrollRef?: Ref<ScrollView>;
  scrollTestID?: string;
  testID: string;
  backButtonTestID: string;
};

export function SettingsPage({ title, children, backButtonTestID, ...screen }: SettingsPageProps) {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { overlay, show } = useOverlay();
  // The overlay comes after the screen, as its sibling, so it is drawn on top.
  return (
    <View style={tw('flex-1')}>
      <Screen {...screen} onBack={goBack} backButtonProps={{ testID: backButtonTestID }}>
        <PageTitle title={title} />
        <OverlayContext.Provider value={show}>
          <View style={tw('gap-6')}>{children}</View>
        </OverlayContext.Provider>
      </Screen>
      {overlay}
    </View>
  );
}
