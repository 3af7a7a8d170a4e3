/** Reads and edits the permission that lists a dapp's accounts and chains (CAIP-25). */

export {
  getAuthorizationDifference,
  mergeCaip25CaveatValues,
  setChainIdsInCaip25CaveatValue,
  setNonSCACaipAccountIdsInCaip25CaveatValue,
} from './edit';
export { EVM_SESSION_METHODS, EVM_SESSION_NOTIFICATIONS, unrestrictedMethods } from './methods';
export {
  getAllScopesFromCaip25CaveatValue,
  getCaipAccountIdsFromCaip25CaveatValue,
  getEthAccounts,
  getPermittedAccountsForScopes,
  getPermittedEthChainIds,
  isCaipAccountIdInPermittedAccountIds,
  isInternalAccountInPermittedAccountIds,
  readAccountId,
} from './read';
export {
  CaveatTypes,
  getCaip25PermissionFromLegacyPermissions,
  type IncrementalRequestHooks,
  type LegacyPermissionsRequest,
  type PermittedChainRequest,
  requestPermittedChainsPermissionIncremental,
  toCaip25Permission,
} from './requests';
export { getAccountNamespace, getEvmChainIdOfScope, isWalletScope, WALLET_EVM_SCOPE } from './scopes';
export {
  getSessionProperties,
  getSessionScopes,
  type SessionScope,
  type SessionScopeOptions,
  type SessionScopes,
} from './session';
export {
  type CaveatSpecificationHooks,
  getCaveatSpecifications,
  getPermissionSpecifications,
} from './specifications';
export {
  type Caip25Authorization,
  type Caip25Caveat,
  Caip25CaveatType,
  type Caip25CaveatValue,
  Caip25EndowmentPermissionName,
  type Caip25PermissionRequest,
  type Caip25Scopes,
  EMPTY_AUTHORIZATION,
  KnownSessionProperties,
} from './types';
