import { useEffect, useRef } from 'react';
import { Platform, type View, type ViewStyle } from 'react-native';

/** The panel as a whole takes the focus only so that the next key press lands in it: it needs no outline. */
export const FOCUSED_PANEL_STYLE = (Platform.OS === 'web' ? { outlineStyle: 'none' } : {}) as ViewStyle;

/** The props of a modal panel. In a browser the keyboard goes on where the panel is, and back to where it was. */
export function useModalPanel() {
  const ref = useRef<View>(null);
  useEffect(() => {
    if (Platform.OS !== 'web') return;
    const before = document.activeElement as HTMLElement | null;
    const panel = ref.current as unknown as HTMLElement | null;
    // A field inside may have taken the focus already.
    if (!panel?.contains(before)) panel?.focus({ preventScroll: true });
    return () => before?.focus?.({ preventScroll: true });
  }, []);
  return {
    ref,
    'aria-modal': true,
    accessibilityViewIsModal: true,
    ...(Platform.OS === 'web' && { tabIndex: -1 as const }),
  };
}
