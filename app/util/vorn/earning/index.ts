/** Earnings of the VORN programme: requests to its back end, and transactions of its daily pool. */
export {
  getVornDailyPoolAccount,
  getVornDailyPoolConfig,
  getVornDailyPoolRecordsPage,
} from './daily-pool';
export {
  buildVornDailyPoolAdvanceCursor,
  buildVornDailyPoolWalletWithdrawal,
  buildVornDailyPoolWithdrawal,
  getVornDailyPoolOutput,
  readVornDailyPoolSnapshot,
  scopeVornDailyPoolSnapshot,
  VORN_DAILY_POOL_QUOTE_LIFE_MS,
  type VornDailyPoolSnapshot,
  type VornDailyPoolTransaction,
} from './daily-pool-transactions';
export { getVornApiBalances, getVornEarningsLedger, getVornEarningsSummary, getVornTeam } from './earnings';
export {
  formatPrivateVornAmount,
  formatPrivateYieldValue,
  privatePointsToVornRaw,
  vornInputToPointsRaw,
} from './private-point-amounts';
export {
  attachPrivateClaimFee,
  cancelPrivateClaim,
  getVornPrivatePointsAccount,
  getVornPrivatePointsLedger,
  loadPrivateClaim,
  quotePrivateClaim,
  readPrivateClaim,
  signPrivateClaim,
  storePrivateClaim,
  type VornClaimContext,
  type VornPrivateClaimRecovery,
} from './private-points';
export {
  getAllVornStakingRecords,
  getVornStakingPools,
  getVornStakingRecords,
  getVornStakingSummary,
} from './staking';
