export { createMoxelMiddleware } from './createMoxelMiddleware';
export { getClientConfig } from './getClientConfig';
export { moxelMethodMiddlewareBuilder } from './moxelMethodMiddlewareBuilder';
export { ensureOnboardingComplete, isOnboardingComplete } from './onboarding';
export { EndowmentPermissions, ExcludedMoxelEndowments, ExcludedMoxelPermissions } from './permissions';
export { type KeyringMessenger, withMoxelKeyring } from './withMoxelKeyring';
