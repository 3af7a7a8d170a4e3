export * from './KeyValueStorage';
export * from './KVStore';
export * from './StorageKeyNames';
