import { getDefaultPredictControllerState } from '@nembra/predict-controller';
import type { RootState } from '~/store/types';

const NOTHING_YET = getDefaultPredictControllerState();

export const selectPredictControllerState = (state: RootState) =>
  state.engine.backgroundState.PredictController ?? NOTHING_YET;

/** Whether the venue serves the user. */
export const selectPredictEligibility = (state: RootState) => selectPredictControllerState(state).eligibility;
