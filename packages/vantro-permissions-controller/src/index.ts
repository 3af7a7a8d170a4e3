/** Lists the spending permissions that the user has granted, and decodes them. */

export {
  createErc20TokenAllowanceCaveats,
  createErc20TokenPeriodicCaveats,
  createErc20TokenStreamCaveats,
  createNativeTokenAllowanceCaveats,
  createNativeTokenPeriodicCaveats,
  createNativeTokenStreamCaveats,
} from './caveats';
export {
  DELEGATION_FRAMEWORK_VERSION,
  EXECUTION_PERMISSION_EXPIRY_RULE_TYPE,
  EXECUTION_PERMISSION_PAYEE_RULE_TYPE,
  EXECUTION_PERMISSION_REDEEMER_RULE_TYPE,
  MAX_PERIOD_DURATION,
} from './constants';
export type {
  DecodePermissionRequest,
  PermissionRecord,
  VantroPermissionsControllerActions,
  VantroPermissionsControllerConfig,
  VantroPermissionsControllerEvents,
  VantroPermissionsControllerMessenger,
  VantroPermissionsControllerState,
} from './controllerTypes';
export { makePermissionDecoderConfigs } from './decoderConfigs';
export { createPermissionDecodersForContracts } from './decoders';
export {
  OriginNotAllowedError,
  PermissionDecodingError,
  VantroPermissionsControllerErrorCode,
  VantroPermissionsFetchError,
  VantroPermissionsProviderError,
} from './errors';
export { VantroPermissionsMoxelRpcMethod } from './executeMoxelRpc';
export {
  convertAmountPerSecondToAmountPerPeriod,
  formatPermissionPeriodDuration,
  getPeriodFrequencyValueTranslationKey,
} from './periods';
export type { ContractAddresses, DecodedPermission, EnforcerName, PermissionData, PermissionType } from './types';
export { VantroPermissionsController, type VantroPermissionsControllerOptions } from './VantroPermissionsController';
