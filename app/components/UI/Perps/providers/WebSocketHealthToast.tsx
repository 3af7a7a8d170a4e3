import { WebSocketConnectionState } from '@nembra/perps-controller';
import { createContext, type ReactNode, useCallback, useContext, useEffect, useMemo, useRef, useState } from 'react';
import { getPerpsController } from '~/core/Perps';
import { usePerpsConnectionState, usePerpsLineState } from '../hooks/usePerpsConnectionState';

/** A line that breaks and stands again at once is nobody's concern. */
const PATIENCE_MS = 1_500;
/** So long the toast says that all is well again. */
const FAREWELL_MS = 2_000;

type HealthToast = {
  isVisible: boolean;
  /** What the toast tells: the line is down, coming back, or standing again. */
  connectionState: WebSocketConnectionState;
  reconnectionAttempt: number;
  /** Dismissed by the user, it stays away until the line has stood again. */
  hide(options?: { userDismissed?: boolean }): void;
  /** Gives the line up and makes a new one. */
  retry(): void;
};
type Controls = HealthToast & { show(): void };

const HealthToastContext = createContext<Controls | undefined>(undefined);

/** Keeps whether the toast about the connection is shown. */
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

/** Shows the toast while the line to the exchange is broken, and for a moment after. */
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
    // The next break is news again, also to whoever has waved this one away.
    const timer = setTimeout(hide, isVisible ? FAREWELL_MS : 0);
    return () => clearTimeout(timer);
  }, [isLive, isVisible, hide]);
}
