export {
  type CaveatMapper,
  caveatMappers,
  getAssetsCaveatMapper,
  moxelIdsCaveatMapper,
  permittedCoinTypesCaveatMapper,
  permittedDerivationPathsCaveatMapper,
} from './caveatMappers';
export {
  getChainIdsCaveat,
  getCronjobCaveatJobs,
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
export { handlerEndowments } from './handlerEndowments';
export { MoxelCaveatType, MoxelEndowments, WALLET_MOXEL_PERMISSION_KEY } from './names';
export type {
  CronjobSpecification,
  KeyringOrigins,
  LookupMatchers,
  ProtocolScopes,
  RpcOrigins,
} from './permissionValues';
export { processMoxelPermissions } from './processMoxelPermissions';
