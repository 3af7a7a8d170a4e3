import { findByAddress, getDefaultPredictControllerState } from '@nembra/predict-controller';
import type { RootState } from '~/store/types';
import { selectSelectedAccountGroupEvmInternalAccount } from './accountTreeController';

const NOTHING_YET = getDefaultPredictControllerState();

export const selectPredictControllerState = (state: RootState) =>
  state.engine.backgroundState.PredictController ?? NOTHING_YET;

/** Whether the venue serves the user. */
export const selectPredictEligibility = (state: RootState) => selectPredictControllerState(state).eligibility;

/** What pays for a bet in place of the balance at the venue. */
export const selectPredictSelectedPaymentToken = (state: RootState) =>
  selectPredictControllerState(state).selectedPaymentToken;

/** The bet that the selected account is about to place, or is placing. */
export function selectPredictActiveBuyOrder(state: RootState) {
  const address = selectSelectedAccountGroupEvmInternalAccount(state)?.address;
  return address === undefined
    ? undefined
    : findByAddress(selectPredictControllerState(state).activeBuyOrders, address);
}
