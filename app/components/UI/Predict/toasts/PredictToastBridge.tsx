import { ControllerEventToastBridge } from '~/components/UI/ControllerEventToastBridge';
import { usePredictToastRegistrations } from './usePredictToastRegistrations';

/** Tells what becomes of money and bets, wherever the user is by then. */
export function PredictToastBridge() {
  return <ControllerEventToastBridge isPatient registrations={usePredictToastRegistrations()} />;
}
