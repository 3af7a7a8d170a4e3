export * from './LostVaultScreen';
export * from './StartupFailedScreen';
