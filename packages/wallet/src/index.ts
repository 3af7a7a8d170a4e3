export { importSecretRecoveryPhrase } from './importSecretRecoveryPhrase';
export { type ClientConfiguration, type InstanceOptions, Wallet, type WalletOptions } from './Wallet';
