import { useContext, useEffect } from 'react';
import { ToastContext, type ToastRef } from '~/component-library/components/Toast';
import { EngineHolder } from '~/core/Engine/holder';
import type { EngineMessenger } from '~/core/Engine/types';

export type ToastRegistration = {
  eventName: Parameters<EngineMessenger['waitUntil']>[0];
  handler(payload: unknown, toasts: ToastRef): void;
};

type Tell = (registration: ToastRegistration, payload: unknown) => void;
type Missed = { messenger: EngineMessenger; events: Parameters<Tell>[]; stop: () => void };

/** Maximum number of missed events to show after the unlock. */
const MOST_MISSED = 20;
/** Events that happened while the wallet was locked, by their registrations. */
const missed = new WeakMap<readonly ToastRegistration[], Missed>();

type Props = {
  registrations: readonly ToastRegistration[];
  /** Events that happen while the wallet is locked are shown after the unlock. */
  isPatient?: boolean;
};

/**
 * Shows toasts for controller events, on whichever screen the user is. `registrations` must be the same array on each
 * render.
 */
export function ControllerEventToastBridge({ registrations, isPatient = false }: Props) {
  const { toastRef } = useContext(ToastContext);
  useEffect(() => {
    const messenger = EngineHolder.controllerMessenger;
    const tell: Tell = ({ handler }, payload) => toastRef?.current && handler(payload, toastRef.current);
    const stop = listen(messenger, registrations, tell);
    for (const event of takeMissed(messenger, registrations)) tell(...event);
    return () => {
      stop();
      if (isPatient && EngineHolder.isRunning && !EngineHolder.isUnlocked) keepMissed(messenger, registrations);
    };
  }, [registrations, toastRef, isPatient]);
  return null;
}

function listen(messenger: EngineMessenger, registrations: readonly ToastRegistration[], tell: Tell): () => void {
  const stops = registrations.map((registration) => {
    const listener = (...[payload]: unknown[]) => tell(registration, payload);
    messenger.subscribe(registration.eventName, listener);
    return () => messenger.unsubscribe(registration.eventName, listener);
  });
  return () => {
    for (const stop of stops) stop();
  };
}

function keepMissed(messenger: EngineMessenger, registrations: readonly ToastRegistration[]): void {
  const events: Missed['events'] = [];
  const stop = listen(messenger, registrations, (...event) => {
    if (events.length < MOST_MISSED) events.push(event);
  });
  missed.set(registrations, { messenger, events, stop });
}

function takeMissed(messenger: EngineMessenger, registrations: readonly ToastRegistration[]): Missed['events'] {
  const kept = missed.get(registrations);
  missed.delete(registrations);
  // The events may belong to a wallet that has been replaced since.
  if (kept?.messenger !== messenger) return [];
  kept.stop();
  return kept.events;
}
