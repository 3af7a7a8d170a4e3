export { LostVaultScreen } from './LostVaultScreen';
export { StartupFailedScreen } from './StartupFailedScreen';
