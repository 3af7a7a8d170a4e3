export * from './importSecretRecoveryPhrase';
export * from './Wallet';
