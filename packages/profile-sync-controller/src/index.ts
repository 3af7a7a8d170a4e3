/** Signs the user in at the back end, and syncs account names and contacts between phones. */

export {
  AuthenticationController,
  getDefaultAuthenticationControllerState,
} from './authentication/AuthenticationController';
export type * from './authentication/types';
export {
  isContactBridgedFromAccounts,
  mapAddressBookEntryToUserStorageEntry,
  mapUserStorageEntryToAddressBookEntry,
  USER_STORAGE_FEATURE_NAMES,
  USER_STORAGE_VERSION,
  USER_STORAGE_VERSION_KEY,
} from './contacts/records';
export { getOptionalBearerToken } from './getOptionalBearerToken';
export {
  BACKUPANDSYNC_FEATURES,
  type BackupAndSyncFeature,
  type UserStorageControllerActions,
  type UserStorageControllerEvents,
  type UserStorageControllerMessenger,
  type UserStorageControllerMethods,
  type UserStorageControllerState,
} from './userStorage/types';
export { getDefaultUserStorageControllerState, UserStorageController } from './userStorage/UserStorageController';
