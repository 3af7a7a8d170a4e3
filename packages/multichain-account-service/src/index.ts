/** Creates accounts on all chains at once, and finds those that a recovery phrase has already used. */

export { isTimeoutError, NotReadyError, TimeoutError } from './errors';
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
export {
  BTC_ACCOUNT_PROVIDER_DEFAULT_CONFIG,
  BTC_ACCOUNT_PROVIDER_NAME,
  BtcAccountProvider,
  SOL_ACCOUNT_PROVIDER_DEFAULT_CONFIG,
  SOL_ACCOUNT_PROVIDER_NAME,
  SolAccountProvider,
  TRX_ACCOUNT_PROVIDER_DEFAULT_CONFIG,
  TRX_ACCOUNT_PROVIDER_NAME,
  TrxAccountProvider,
  XLM_ACCOUNT_PROVIDER_DEFAULT_CONFIG,
  XLM_ACCOUNT_PROVIDER_NAME,
  XlmAccountProvider,
} from './providers/moxelAccountProviders';
export type * from './types';
