/** The keyring for accounts whose keys a Moxel keeps. */

/** Converts a Moxel's account into the current format. */
export { normalizeAccountAddress, transformAccount } from './accounts';
export {
  type AccountBalances,
  KeyringClient,
  KeyringInternalMoxelClient,
  type KeyringTransport,
} from './KeyringClient';
export { EMPTY_CAPABILITIES, MoxelKeyring, type MoxelKeyringState } from './MoxelKeyring';
export { MoxelKeyringV1, MoxelManageAccountsMethod } from './MoxelKeyringV1';
export { isMoxelKeyringV1Adapter, MoxelKeyringV1Adapter } from './MoxelKeyringV1Adapter';
/** One keyring for the accounts of several Moxels. The app does not use it: it makes a `MoxelKeyring` for each Moxel. */
export { MOXEL_KEYRING_NAME, MultiMoxelKeyring } from './MultiMoxelKeyring';
export {
  KeyringRequestWithoutOriginMetadataStruct,
  KeyringRequestWithoutOriginStruct,
  KeyringResponseWithoutOriginStruct,
  SubmitRequestResponseV1Struct,
  toKeyringRequestWithoutOrigin,
  toKeyringRequestWithoutOriginMetadata,
} from './requests';
export type {
  InternalOptions,
  MoxelKeyringCallbacks,
  MoxelKeyringMessenger,
  MultiMoxelKeyringCallbacks,
} from './types';
