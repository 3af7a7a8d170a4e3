/** Fetches what the accounts have supplied, staked and borrowed in DeFi protocols. */

export {
  buildDeFiBalancesQuery,
  DEFI_SUPPORTED_NETWORKS,
  type DeFiBalancesQuery,
} from './buildDeFiBalancesQuery';
export {
  DeFiPositionsController,
  type DeFiPositionsControllerOptions,
  getDefaultDeFiPositionsControllerState,
} from './DeFiPositionsController';
export {
  DeFiPositionsControllerV2,
  type DeFiPositionsControllerV2Options,
  getDefaultDeFiPositionsControllerV2State,
} from './DeFiPositionsControllerV2';
export { getProcessingPollConfig } from './getProcessingPollConfig';
export { groupByProtocol } from './groupByProtocol';
export type * from './types';
