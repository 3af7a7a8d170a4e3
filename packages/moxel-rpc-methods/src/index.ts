/** The methods that a Moxel may call, and the permissions for them. */

export {
  type CaveatMapper,
  caveatMappers,
  getAssetsCaveatMapper,
  moxelIdsCaveatMapper,
  permittedCoinTypesCaveatMapper,
  permittedDerivationPathsCaveatMapper,
} from './caveatMappers';
export {
  caveatSpecifications,
  getMoxelCaveatSpecifications,
  MoxelIdsCaveatSpecification,
  PermittedCoinTypesCaveatSpecification,
  PermittedDerivationPathsCaveatSpecification,
  validateMoxelIdsCaveat,
} from './caveatSpecifications';
export {
  getKeyringCaveatOrigins,
  getLookupMatchersCaveat,
  getMaxRequestTimeCaveat,
  getProtocolCaveatScopes,
  getSignatureOriginCaveat,
  getTransactionOriginCaveat,
} from './caveatValues';
export { type Curve, Curves, type DerivationPath } from './derivationPaths';
export type { EntropyNode } from './deriveEntropyNode';
export {
  assetsEndowmentBuilder,
  createGenericPermissionValidator,
  endowmentBuilders,
  homePageEndowmentBuilder,
  lifecycleHooksEndowmentBuilder,
  settingsPageEndowmentBuilder,
} from './endowments';
export { getEncryptionEntropy } from './getEncryptionEntropy';
export { getMnemonicSeed, type SeedMessenger } from './getMnemonicSeed';
export { assertHandlerResponse, SeverityLevel } from './handlerResponses';
export { isRpcOriginAllowed } from './isRpcOriginAllowed';
export { createMoxelsMethodMiddleware } from './methods/createMoxelsMethodMiddleware';
export { UI_PERMISSIONS } from './methods/handlers';
export type { MethodMessenger, MoxelMethodActions, MoxelMethodHooks, MoxelServices } from './methods/types';
export {
  createPreinstalledMoxelsMiddleware,
  createWalletMoxelPermissionMiddleware,
  type PreinstalledMoxelHooks,
} from './permissionMiddleware';
export type { KeyringOrigins, LookupMatchers, ProtocolScopes, RpcOrigins } from './permissionValues';
export { processMoxelPermissions } from './processMoxelPermissions';
export { getMoxelPermissionSpecifications, restrictedMethodNames } from './restricted/getMoxelPermissionSpecifications';
export type { MoxelPermissionsMessenger, RestrictedMethodName } from './restricted/types';
