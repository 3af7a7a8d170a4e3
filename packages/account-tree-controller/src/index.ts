/** Groups the accounts of all chains into wallets and into what the screens call accounts. */

export {
  AccountTreeController,
  type AccountTreeControllerConfig,
  type AccountTreeControllerMessenger,
  getDefaultAccountTreeControllerState,
} from './AccountTreeController';
export {
  USER_STORAGE_FEATURE_PREFIX,
  USER_STORAGE_GROUPS_FEATURE_KEY,
  USER_STORAGE_WALLETS_FEATURE_ENTRY_KEY,
  USER_STORAGE_WALLETS_FEATURE_KEY,
} from './backup-and-sync/userStorageKeys';
export {
  getGroupIndexFromMultichainAccountGroupId,
  getWalletIdFromAccountGroup,
  isMultichainAccountGroupId,
  toDefaultAccountGroupId,
  toMultichainAccountGroupId,
  toMultichainAccountWalletId,
} from './ids';
export { isAccountGroupNameUnique, isAccountGroupNameUniqueFromWallet } from './names';
export {
  type AccountContext,
  type AccountGroupId,
  type AccountGroupMetadata,
  type AccountGroupObject,
  AccountGroupType,
  type AccountSelector,
  type AccountTreeControllerActions,
  type AccountTreeControllerEvents,
  type AccountTreeControllerMethods,
  type AccountTreeControllerState,
  type AccountWalletId,
  type AccountWalletMetadata,
  type AccountWalletObject,
  type AccountWalletStatus,
  AccountWalletType,
  type UpdatableField,
  type WalletStatusChangeEvent,
} from './types';
