export { isTimeoutError, TimeoutError } from './errors';
export { isPerfEnabled, log, now, tick, withLocalPerfTrace } from './localPerfTrace';
export { MultichainAccountGroup } from './MultichainAccountGroup';
export {
  MultichainAccountService,
  type MultichainAccountServiceOptions,
  serviceName,
} from './MultichainAccountService';
export { MultichainAccountWallet } from './MultichainAccountWallet';
export { AccountProviderWrapper, isAccountProviderWrapper } from './providers/AccountProviderWrapper';
export { EVM_ACCOUNT_PROVIDER_NAME, EvmAccountProvider } from './providers/EvmAccountProvider';
export * from './providers/moxelAccountProviders';
export type * from './types';
