export {
  AccountTreeController,
  type AccountTreeControllerConfig,
  type AccountTreeControllerMessenger,
  getDefaultAccountTreeControllerState,
} from './AccountTreeController';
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
