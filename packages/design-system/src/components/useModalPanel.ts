import { type KeyboardEvent, useEffect, useRef } from 'react';
import { Platform, type View, type ViewStyle } from 'react-native';

/** The panel as a whole takes the focus only so that the next key press lands in it: it needs no outline. */
export const FOCUSED_PANEL_STYLE = (Platform.OS === 'web' ? { outlineStyle: 'none' } : {}) as ViewStyle;

/** The props of a modal panel. In a browser the keyboard goes on where the panel is, and back to where it was. */
export function useModalPanel({ isOpen }: { isOpen: boolean }) {
  const ref = useRef<View>(null);
  useEffect(() => {
    if (Platform.OS !== 'web' || !isOpen) return;
    const before = document.activeElement as HTMLElement | null;
    const panel = ref.current as unknown as HTMLElement | null;
    // A field inside may have taken the focus already.
    if (!panel?.contains(before)) panel?.focus({ preventScroll: true });
    return () => before?.focus?.({ preventScroll: true });
  }, [isOpen]);
  return {
    ref,
    'aria-modal': true,
    accessibilityViewIsModal: true,
    ...(Platform.OS === 'web' && { tabIndex: -1 as const, onKeyDown: keepTabInside }),
  };
}

// Beyond the panel's last control lie those of the screen under the shade, which must not be pressed unseen.
function keepTabInside(event: KeyboardEvent<HTMLElement>): void {
  if (event.key !== 'Tab' || event.defaultPrevented) return;
  const panel = event.currentTarget;
  const stops = [...panel.querySelectorAll<HTMLElement>('[tabindex], button, input, textarea, a[href]')].filter(
    (stop) => stop.tabIndex >= 0 && !stop.matches(':disabled') && stop.getClientRects().length > 0,
  );
  const [exit, entry] = event.shiftKey ? [stops[0], stops.at(-1)] : [stops.at(-1), stops[0]];
  const isLeaving = !exit || event.target === exit || (event.shiftKey && event.target === panel);
  if (!isLeaving) return;
  event.preventDefault();
  entry?.focus();
}
