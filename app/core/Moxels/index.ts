export { getClientConfig } from './getClientConfig';
export { ensureOnboardingComplete, isOnboardingComplete } from './onboarding';
export { EndowmentPermissions, ExcludedMoxelEndowments, ExcludedMoxelPermissions } from './permissions';
export { type KeyringMessenger, withMoxelKeyring } from './withMoxelKeyring';
