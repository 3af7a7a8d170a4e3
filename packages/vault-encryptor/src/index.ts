export * from './createEncryptor';
export * from './errors';
export type * from './types';
