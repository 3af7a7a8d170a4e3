export { RelayUnavailableError } from './errors';
export { getSmartTransactionsController, getTransactionControllerView } from './facades';
export { getSelectedGasFeeToken, getTransferTransaction, paysWithToken } from './gasFeeToken';
export { type GaslessContext, isEIP7702GasFeeTokensEnabled, isGasFeeBundleEnabled, isGasFeeSponsored } from './gasless';
export {
  type DelegationTransactionMessenger,
  getDelegationTransaction,
  isPaidElsewhere,
} from './getDelegationTransaction';
export { getGaslessContext, getTransactionControllerHooks } from './getTransactionControllerHooks';
export { isGasFeeTokenFair } from './isGasFeeTokenFair';
export { getBundledFeeTransfer } from './payInBundle';
export { FALLBACK_STX_MAX_DEADLINE_SEC } from './SmartTransactionHook';
export type { PublishHooksMessenger } from './types';
