export * from './assetChains';
export * from './assetToToken';
export * from './sortAssets';
export type * from './types';
