import type { RootState } from '~/store/types';

/** Of the selected network; nothing before they were first asked for. */
export const selectGasFeeControllerEstimates = (state: RootState) =>
  state.engine.backgroundState.GasFeeController?.gasFeeEstimates;
export const selectGasFeeEstimates = selectGasFeeControllerEstimates;

export const selectGasFeeControllerEstimateType = (state: RootState) =>
  state.engine.backgroundState.GasFeeController?.gasEstimateType;
