import { useIsKnownTheft } from './alerts/security/useSecurityAlertResponse';
import { useConfirmationContext } from './ConfirmationContext';

/** Whether the view fills the screen by itself, as one with a keypad does. A warning of theft is always read whole. */
export function useDisableScroll(): boolean {
  const { view } = useConfirmationContext();
  return !useIsKnownTheft() && view?.disablesScroll === true;
}
