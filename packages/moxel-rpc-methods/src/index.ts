export {
  type CaveatMapper,
  caveatMappers,
  getAssetsCaveatMapper,
  moxelIdsCaveatMapper,
  permittedCoinTypesCaveatMapper,
  permittedDerivationPathsCaveatMapper,
} from './caveatMappers';
export {
  getKeyringCaveatOrigins,
  getLookupMatchersCaveat,
  getMaxRequestTimeCaveat,
  getProtocolCaveatScopes,
  getRpcCaveatOrigins,
  getSignatureOriginCaveat,
  getTransactionOriginCaveat,
} from './caveatValues';
export { type Curve, Curves, type DerivationPath } from './derivationPaths';
export { getEncryptionEntropy } from './getEncryptionEntropy';
export type {
  KeyringOrigins,
  LookupMatchers,
  ProtocolScopes,
  RpcOrigins,
} from './permissionValues';
export { processMoxelPermissions } from './processMoxelPermissions';
