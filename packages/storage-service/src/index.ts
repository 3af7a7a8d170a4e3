export * from './InMemoryStorageAdapter';
export * from './StorageService';
