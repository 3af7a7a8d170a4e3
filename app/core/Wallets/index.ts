export * from './importNewSecretRecoveryPhrase';
export * from './removal';
