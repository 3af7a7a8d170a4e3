export * from './ClientConfigApiService';
export * from './enums';
export * from './generateDeterministicRandomNumber';
export * from './RemoteFeatureFlagController';
export type * from './types';
export * from './versionGate';
