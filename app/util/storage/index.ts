export { KeyValueStorage } from './KeyValueStorage';
export { KVStore } from './KVStore';
export { StorageKeyNames } from './StorageKeyNames';
