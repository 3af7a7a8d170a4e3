export * from './ControllerStorage';
export * from './createPersistController';
export * from './createStorage';
export * from './enginePersistence';
export * from './reportStorageWriteError';
export * from './restoredWallet';
