import { type KeyboardEvent, useEffect, useRef } from 'react';
import { AccessibilityInfo, Platform, type View, type ViewStyle } from 'react-native';

/** The panel takes the focus only so that the next key press reaches it, so it needs no outline. */
export const FOCUSED_PANEL_STYLE = (Platform.OS === 'web' ? { outlineStyle: 'none' } : {}) as ViewStyle;

/**
 * The props of a modal panel. In a browser the focus moves into the panel, and back when it closes. On a phone a screen
 * reader says the panel's name: by itself it would only notice a new window.
 */
export function useModalPanel({ isOpen, name }: { isOpen: boolean; name: string | undefined }) {
  const ref = useRef<View>(null);
  useEffect(() => {
    if (Platform.OS !== 'web' && isOpen && name) AccessibilityInfo.announceForAccessibility(name);
  }, [isOpen, name]);
  useEffect(() => {
    if (Platform.OS !== 'web' || !isOpen) return;
    const before = document.activeElement as HTMLElement | null;
    const panel = ref.current as unknown as HTMLElement | null;
    // A field inside may already have the focus.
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

// After the panel's last control, Tab would reach the screen under the backdrop, where a control could be pressed
// unseen.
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
