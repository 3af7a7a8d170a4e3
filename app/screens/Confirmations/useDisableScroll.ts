import { useIsKnownTheft } from './alerts/security/useSecurityAlertResponse';
import { useConfirmationContext } from './ConfirmationContext';

/**
 * Whether the view fills the screen, such as one with a keypad. A theft warning always scrolls, so that it can be read
 * in full.
 */
export function useDisableScroll(): boolean {
  const { view } = useConfirmationContext();
  return !useIsKnownTheft() && view?.disablesScroll === true;
}
