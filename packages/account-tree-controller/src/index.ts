export {
  AccountTreeController,
  type AccountTreeControllerConfig,
  type AccountTreeControllerMessenger,
  getDefaultAccountTreeControllerState,
} from './AccountTreeController';
export * from './ids';
export { isAccountGroupNameUnique, isAccountGroupNameUniqueFromWallet } from './names';
export * from './types';
