export {
  type AllPersistedState,
  ControllerStorage,
  DAMAGED_PREFIX,
  insist,
  MIGRATION_ERROR_HAPPENED,
  persistKeyOf,
  readPersistedState,
  removeDamagedFiles,
  StateNotice,
  setAside,
} from './ControllerStorage';
export { createPersistController, type PersistController } from './createPersistController';
export {
  createStorage,
  inTime,
  type PersistedTexts,
  readText,
  type StorageOptions,
  toStorageFileName,
} from './createStorage';
export {
  flushPersistence,
  type PersistenceOptions,
  persistAfter,
  replaceStoredState,
  replaceStoredStates,
  replaceUnreadState,
  startPersistence,
} from './enginePersistence';
export {
  isDiskSpaceError,
  reportStorageWriteError,
  resetDiskSpaceErrorSessionStateForTesting,
  type StorageWriteErrorContext,
} from './reportStorageWriteError';
export {
  hasRestoredWallet,
  RESTORE_PERSISTED_WALLET_USER_STATE,
  restorePersistedWalletUserState,
} from './restoredWallet';
