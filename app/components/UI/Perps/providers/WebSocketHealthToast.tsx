import { WebSocketConnectionState } from '@nembra/perps-controller';
import { createContext, type ReactNode, useCallback, useContext, useEffect, useMemo, useRef, useState } from 'react';
import { getPerpsController } from '~/core/Perps';
import { usePerpsConnectionState, usePerpsLineState } from '../hooks/usePerpsConnectionState';

/** Shorter interruptions are not reported. */
const PATIENCE_MS = 1_500;
/** How long the toast reports a successful reconnection. */
const FAREWELL_MS = 2_000;

type HealthToast = {
  isVisible: boolean;
  /** Whether the connection is lost, reconnecting or restored. */
  connectionState: WebSocketConnectionState;
  reconnectionAttempt: number;
  /** If the user dismisses the toast, it stays hidden until the connection is restored. */
  hide(options?: { userDismissed?: boolean }): void;
  /** Opens a new connection. */
  retry(): void;
};
type Controls = HealthToast & { show(): void };

const HealthToastContext = createContext<Controls | undefined>(undefined);

/** Holds the state of the connection toast. */
export function WebSocketHealthToastProvider({ children }: { children: ReactNode }) {
  const { connectionState, reconnectionAttempt, isOnline } = usePerpsLineState();
  const [isVisible, setIsVisible] = useState(false);
  const isDismissed = useRef(false);
  const show = useCallback(() => setIsVisible(!isDismissed.current), []);
  const hide = useCallback(({ userDismissed = false } = {}) => {
    isDismissed.current = userDismissed;
    setIsVisible(false);
  }, []);
  const toast = useMemo(
    () => ({
      isVisible,
      connectionState: isOnline ? connectionState : WebSocketConnectionState.Disconnected,
      reconnectionAttempt,
      show,
      hide,
      retry: () => void getPerpsController()?.reconnect(),
    }),
    [isVisible, connectionState, isOnline, reconnectionAttempt, show, hide],
  );
  return <HealthToastContext.Provider value={toast}>{children}</HealthToastContext.Provider>;
}

function useControls(): Controls {
  const controls = useContext(HealthToastContext);
  if (!controls) throw new Error('The toast about the connection needs a WebSocketHealthToastProvider');
  return controls;
}

export const useWebSocketHealthToastContext = (): HealthToast => useControls();

/** Shows the toast while the exchange is disconnected, and for a moment after. */
export function useWebSocketHealthToast(): void {
  const { show, hide, isVisible } = useControls();
  const { isLive } = usePerpsLineState();
  const { isInitialized } = usePerpsConnectionState();
  const hasStood = useRef(false);
  const isBroken = isInitialized && !isLive && hasStood.current;

  useEffect(() => {
    if (isLive) hasStood.current = true;
  }, [isLive]);

  useEffect(() => {
    if (!isBroken) return;
    const timer = setTimeout(show, PATIENCE_MS);
    return () => clearTimeout(timer);
  }, [isBroken, show]);

  useEffect(() => {
    if (!isLive) return;
    // Also resets a dismissal, so that the next interruption is shown again.
    const timer = setTimeout(hide, isVisible ? FAREWELL_MS : 0);
    return () => clearTimeout(timer);
  }, [isLive, isVisible, hide]);
}
