/** The records, handler names and permission names that all Moxel packages share. */

export {
  MOXEL_APPROVAL_CONNECT,
  MOXEL_APPROVAL_INSTALL,
  MOXEL_APPROVAL_RESULT,
  MOXEL_APPROVAL_UPDATE,
  type MoxelApprovalData,
  type MoxelApprovalState,
  type MoxelDialogData,
} from './approvals';
export {
  type CronjobSpecification,
  getCaveatValue,
  getChainIdsCaveat,
  getCronjobCaveatJobs,
} from './caveats';
export type * from './contracts';
export { ContentType } from './contracts';
export { DEFAULT_ENDOWMENTS, ENDOWMENT_GLOBALS } from './endowments';
export { AssertionError, assert, MoxelNotAskedError } from './errors';
export { getPlatformVersion } from './getPlatformVersion';
export { CLIENT_ONLY_HANDLERS, HandlerType, handlerEndowments, INTERFACE_HANDLERS } from './handlers';
export { isMoxelId } from './isMoxelId';
export { logError, logWarning, moxelsLogger } from './log';
export { MoxelCaveatType, MoxelEndowments, WALLET_MOXEL_PERMISSION_KEY } from './permissions';
export { Timer } from './Timer';
export type * from './types';
export { AuxiliaryFileEncoding, MoxelRegistryStatus, MoxelStatus, MoxelStatusEvents } from './types';
export { verifyRequestedMoxelPermissions } from './verifyRequestedMoxelPermissions';
