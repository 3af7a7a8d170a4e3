export * from './backupVault';
export * from './parseVaultValue';
export * from './trackVaultCorruption';
