import { useEffect } from 'react';
import { toastRef } from '~/component-library/components/Toast';
import { ControllerEventToastBridge } from '~/components/UI/ControllerEventToastBridge';
import { tellOfEarlierChanges, usePredictToastRegistrations } from './usePredictToastRegistrations';

/** Shows toasts about payments and bets on any screen. */
export function PredictToastBridge() {
  useEffect(() => {
    if (toastRef.current) tellOfEarlierChanges(toastRef.current);
  }, []);
  return <ControllerEventToastBridge isPatient registrations={usePredictToastRegistrations()} />;
}
