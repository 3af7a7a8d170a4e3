/** Stores strings that are too large for a controller's state. */

export { InMemoryStorageAdapter } from './InMemoryStorageAdapter';
export {
  SERVICE_NAME,
  STORAGE_KEY_PREFIX,
  type StorageAdapter,
  StorageService,
  type StorageServiceActions,
  type StorageServiceMessenger,
} from './StorageService';
