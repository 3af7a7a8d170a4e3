export { createChainGate, createMoxelMiddleware } from './createMoxelMiddleware';
export { getClientConfig } from './getClientConfig';
export { isProtocolAllowed, keyringMoxelPermissionsBuilder } from './keyringMoxelPermissionsBuilder';
export { MoxelsExecutionWebView } from './MoxelsExecutionWebView';
export { moxelMethodMiddlewareBuilder } from './moxelMethodMiddlewareBuilder';
export { ensureOnboardingComplete, isOnboardingComplete } from './onboarding';
export { EndowmentPermissions, ExcludedMoxelEndowments, ExcludedMoxelPermissions } from './permissions';
export { sandboxHost } from './sandboxHost';
export { type KeyringMessenger, withMoxelKeyring } from './withMoxelKeyring';
