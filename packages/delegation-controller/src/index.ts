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
