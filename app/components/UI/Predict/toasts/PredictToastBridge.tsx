import { useEffect } from 'react';
import { toastRef } from '~/component-library/components/Toast';
import { ControllerEventToastBridge } from '~/components/UI/ControllerEventToastBridge';
import { tellOfEarlierChanges, usePredictToastRegistrations } from './usePredictToastRegistrations';

/** Tells what becomes of money and bets, wherever the user is by then. */
export function PredictToastBridge() {
  useEffect(() => {
    if (toastRef.current) tellOfEarlierChanges(toastRef.current);
  }, []);
  return <ControllerEventToastBridge isPatient registrations={usePredictToastRegistrations()} />;
}
