/** Takes an EVM transaction from the request to its end: fees, approval, signature, publishing, tracking. */

export { BatchStoppedError } from './batch/checkCall';
export { isAtomicBatchSupported } from './batch/isAtomicBatchSupported';
export type {
  ApprovalResult,
  BatchContext,
  PublishBatchHook,
  PublishBatchRequest,
  PublishBatchResult,
  SignedBatchCall,
} from './batch/types';
export { CANCEL_RATE, FINAL_STATUSES, isFinalStatus, isOnItsWay, SPEED_UP_RATE } from './constants';
export {
  decodeAuthorizationSignature,
  isAuthorizationSigned,
  prepareAuthorization,
  recoverAuthorizationAuthority,
  type SignedAuthorization,
  signAuthorization,
  signAuthorizationList,
} from './eip7702/authorizations';
export {
  type BatchUpdate,
  ERC_7821_ABI,
  generateEIP7702BatchTransaction,
  isBatchData,
  updateEIP7702BatchData,
} from './eip7702/batchData';
export { DELEGATION_PREFIX, KEYRING_TYPES_SUPPORTING_7702 } from './eip7702/constants';
export { doesAccountSupportEIP7702, getDelegationAddress, isAccountUpgradedToEIP7702 } from './eip7702/delegation';
export { isFarAboveEstimates } from './gas/isFarAboveEstimates';
export { gweiDecimalToWeiHex } from './gas/units';
export { addGasBuffer, getEffectiveRecipient } from './gas/updateGas';
export type { GetSavedGasFees, SavedGasFees } from './gas/updateGasFees';
export type { AccountActivityEvents, TransactionControllerMessenger } from './messenger';
export { type LapseReason, NoLongerDueError } from './NoLongerDueError';
export type { TransactionControllerOptions, TransactionHooks } from './options';
export { isPayment, isTokenTransfer, type PaymentType } from './payments';
export { isNonceTakenError } from './pending/sendRawTransaction';
export type { ReplacementGasValues } from './replacement';
export { sumNativeTransfers } from './simulation/callTrace';
export {
  SimulationError,
  SimulationErrorCode,
  SimulationInvalidResponseError,
  SimulationRevertedError,
  SimulationUnsupportedError,
} from './simulation/errors';
export { getLoggedLosses, type LoggedLoss } from './simulation/getLoggedLosses';
export { isNativeBalanceSufficientForGas } from './simulation/nativeBalance';
export {
  type CallTrace,
  type GetSimulationConfig,
  type SimulatedLog,
  type SimulatedTransaction,
  type SimulationConfig,
  type SimulationRequest,
  type SimulationResponse,
  SimulationResponseSchema,
  type SimulationResult,
  type StateOverrides,
  simulateTransactions,
} from './simulation/simulateTransactions';
export { ALREADY_CONFIRMED, TransactionController } from './TransactionController';
export type { EditableParams, GasFeeValues } from './TransactionGas';
export {
  type AccountAddressRelationshipRequest,
  type CustodialUpdate,
  getDefaultTransactionControllerState,
} from './TransactionRecords';
export {
  type AddTransactionOptions,
  type AddTransactionResult,
  type AtomicBatchSupport,
  type Authorization,
  type BalanceChange,
  type BatchCall,
  type BatchStep,
  type BatchStopReason,
  type DappSuggestedGasFees,
  type GasBatchEstimate,
  type GasEstimate,
  GasFeeEstimateLevel,
  type GasFeeEstimates,
  GasFeeEstimateType,
  type GasFeeToken,
  type NembraPay,
  type NestedTransaction,
  type NonceLock,
  type PublishHook,
  type PublishHookResult,
  type RelaySubmission,
  type SecurityAlertResponse,
  type SimulationData,
  SimulationTokenStandard,
  type SubmitHistoryEntry,
  type TokenBalanceChange,
  type TransactionBatchMeta,
  type TransactionBatchRequest,
  type TransactionControllerActions,
  type TransactionControllerEvents,
  type TransactionControllerMethods,
  type TransactionControllerState,
  TransactionEnvelopeType,
  type TransactionError,
  type TransactionMeta,
  type TransactionParams,
  type TransactionReceipt,
  type TransactionSearch,
  TransactionStatus,
  TransactionType,
  UserFeeLevel,
  WalletDevice,
} from './types';
export {
  type Approval,
  ApproveMethod,
  findApprovalCall,
  readApproval,
  withApprovalAmount,
  writeAllowanceQuery,
} from './utils/approvalCalls';
export { createBatchId } from './utils/createId';
export { findReplacement } from './utils/findReplacement';
export { getEIP7702ChainsOfFlags, hashDelegationContract } from './utils/flags';
export type { MethodData } from './utils/methodRegistry';
export { isEIP1559Transaction, normalizeTransactionParams, validateTransactionParams } from './utils/params';
export { sumSpentCoins } from './utils/sumSpentCoins';
export { parseStandardTokenTransactionData, type TokenCall } from './utils/tokenData';
export { determineTransactionType, hasTransactionType } from './utils/transactionType';
export { unfoldCall } from './utils/unfoldCall';
