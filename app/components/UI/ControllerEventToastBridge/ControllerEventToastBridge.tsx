import { useContext, useEffect } from 'react';
import { ToastContext, type ToastRef } from '~/component-library/components/Toast';
import { EngineHolder } from '~/core/Engine/holder';
import type { EngineMessenger } from '~/core/Engine/types';

export type ToastRegistration = {
  eventName: Parameters<EngineMessenger['waitUntil']>[0];
  handler(payload: unknown, toasts: ToastRef): void;
};

/** Tells of work that ends long after the screen that began it has gone. Hand it the same list while nothing changes. */
export function ControllerEventToastBridge({ registrations }: { registrations: readonly ToastRegistration[] }) {
  const { toastRef } = useContext(ToastContext);
  useEffect(() => {
    const messenger = EngineHolder.controllerMessenger;
    const stops = registrations.map(({ eventName, handler }) => {
      const listener = (...[payload]: unknown[]) => toastRef?.current && handler(payload, toastRef.current);
      messenger.subscribe(eventName, listener);
      return () => messenger.unsubscribe(eventName, listener);
    });
    return () => {
      for (const stop of stops) stop();
    };
  }, [registrations, toastRef]);
  return null;
}
