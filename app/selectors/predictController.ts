import { findByAddress, getDefaultPredictControllerState } from '@nembra/predict-controller';
import type { RootState } from '~/store/types';
import { selectSelectedAccountGroupEvmInternalAccount } from './accountTreeController';

const NOTHING_YET = getDefaultPredictControllerState();

export const selectPredictControllerState = (state: RootState) =>
  state.engine.backgroundState.PredictController ?? NOTHING_YET;

export const selectPredictEligibility = (state: RootState) => selectPredictControllerState(state).eligibility;

/** The token that pays for a bet instead of the balance at the venue. */
export const selectPredictSelectedPaymentToken = (state: RootState) =>
  selectPredictControllerState(state).selectedPaymentToken;

/** The bet that the selected account is preparing or placing. */
export function selectPredictActiveBuyOrder(state: RootState) {
  const address = selectSelectedAccountGroupEvmInternalAccount(state)?.address;
  return address === undefined
    ? undefined
    : findByAddress(selectPredictControllerState(state).activeBuyOrders, address);
}
