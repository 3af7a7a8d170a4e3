export { importSecretRecoveryPhrase } from './importSecretRecoveryPhrase';
export { type ClientConfiguration, Wallet, type WalletOptions } from './Wallet';
