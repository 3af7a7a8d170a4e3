import { NavigationContext } from '@react-navigation/native';
import { useContext } from 'react';
import { AppLogger } from '~/util/logger';

/**
 * Returns a `goBack` for a closed sheet that waits until the sheet's screen is on top. Before that, it would close the
 * screen above. Without it, the closed sheet would cover the page unseen and take every touch.
 */
export function useGoBackOnTop(goBack: (() => void) | undefined): (() => void) | undefined {
  const navigation = useContext(NavigationContext);
  if (!navigation || !goBack) return goBack;
  return () => {
    if (navigation.isFocused()) {
      goBack();
      return;
    }
    AppLogger.log('[BottomSheet] navigation.goBack skipped (screen not focused)');
    const stop = navigation.addListener('focus', () => {
      stop();
      goBack();
    });
  };
}
