/** Loads staking and lending markets and positions, and builds the transactions for lending. */

export { BaseApiService, type EarnApiOptions, getBaseUrl } from './api/BaseApiService';
export { buildUrlWithParams } from './api/buildUrlWithParams';
export { EarnApiService } from './api/EarnApiService';
export { LendingApiService } from './api/LendingApiService';
export { DEFAULT_USER_DAILY_REWARDS_DAYS, PooledStakingApiService } from './api/PooledStakingApiService';
export type * from './api/records';
export {
  DEFAULT_WITNESS_TYPE,
  isSupportedTronChain,
  isTronWitnessType,
  TronStakingApiService,
  TronWitnessType,
} from './api/TronStakingApiService';
export { ChainId, isSupportedLendingChain, isSupportedPooledStakingChain } from './chains';
export {
  DEFAULT_POOLED_STAKING_CHAIN_STATE,
  EarnController,
  type EarnControllerOptions,
  getDefaultEarnControllerState,
} from './EarnController';
export { EarnSdk, type EncodedTransaction, type GasOptions, type LendingContract, type LendingPool } from './EarnSdk';
export { getWaitingAssets, isExitRequestClaimable } from './exitRequests';
export { readLendingDeposit } from './readLendingDeposit';
export type * from './types';
