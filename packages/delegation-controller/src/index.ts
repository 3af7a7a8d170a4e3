/** Signs delegations: permissions for others to act for an account within limits. */

export {
  type CaveatBuilder,
  createCaveatBuilder,
  exactExecution,
  exactExecutionBatch,
  exactExecutionBatchBuilder,
  exactExecutionBuilder,
  limitedCalls,
  specificActionERC20TransferBatch,
  specificActionERC20TransferBatchBuilder,
  timestamp,
} from './caveats';
export { createDelegation } from './createDelegation';
export { DelegationController, type DelegationControllerOptions } from './DelegationController';
export {
  DELEGATION_MANAGER_ABI,
  type Execution,
  encodeBatchExecution,
  encodeRedeemDelegations,
  encodeSingleExecution,
  getDelegationHash,
} from './executions';
export {
  type ApprovalRevocations,
  createAllowedCalldataTerms,
  createAllowedTargetsTerms,
  createERC20StreamingTerms,
  createERC20TokenPeriodTransferTerms,
  createExactCalldataTerms,
  createLimitedCallsTerms,
  createNativeTokenPeriodTransferTerms,
  createNativeTokenStreamingTerms,
  createRedeemerTerms,
  createTimestampTerms,
  createValueLteTerms,
  decodeAllowedCalldataTerms,
  decodeAllowedTargetsTerms,
  decodeApprovalRevocationTerms,
  decodeERC20StreamingTerms,
  decodeERC20TokenPeriodTransferTerms,
  decodeNativeTokenPeriodTransferTerms,
  decodeNativeTokenStreamingTerms,
  decodeRedeemerTerms,
  decodeTimestampTerms,
  splitTerms,
} from './terms';
export {
  ANY_BENEFICIARY,
  createTypedMessageParams,
  ROOT_AUTHORITY,
  SIGNABLE_DELEGATION_TYPED_DATA,
  toDelegationStruct,
} from './typedData';
export type {
  Caveat,
  CaveatEnforcerName,
  Delegation,
  DelegationControllerActions,
  DelegationControllerEvents,
  DelegationControllerMessenger,
  DelegationControllerState,
  DelegationEnvironment,
  ExecutionRequest,
  SignDelegationRequest,
  UnsignedDelegation,
} from './types';
