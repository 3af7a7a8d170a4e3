import type { RootState } from '~/store/types';

/** The selected network's gas fee estimates; undefined before the first request. */
export const selectGasFeeControllerEstimates = (state: RootState) =>
  state.engine.backgroundState.GasFeeController?.gasFeeEstimates;
export const selectGasFeeEstimates = selectGasFeeControllerEstimates;

export const selectGasFeeControllerEstimateType = (state: RootState) =>
  state.engine.backgroundState.GasFeeController?.gasEstimateType;
