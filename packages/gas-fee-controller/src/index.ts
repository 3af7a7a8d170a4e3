/** Estimates the gas prices of each network. */

export { GasFeeController, type GasFeeControllerOptions, getDefaultGasFeeControllerState } from './GasFeeController';
export {
  type FeeMarketEstimates,
  type FeeMarketLevel,
  GasEstimateType,
  type GasFeeControllerActions,
  type GasFeeControllerEvents,
  type GasFeeControllerMessenger,
  type GasFeeControllerState,
  type GasFeeData,
  type LegacyEstimates,
} from './types';
