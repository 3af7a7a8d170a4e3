/** Creates the core controllers, which all others may use. */

export { importSecretRecoveryPhrase } from './importSecretRecoveryPhrase';
export { type ClientConfiguration, Wallet, type WalletOptions } from './Wallet';
