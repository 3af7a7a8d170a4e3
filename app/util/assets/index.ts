export * from './assetChains';
export * from './assetToToken';
export * from './changeTexts';
export * from './sortAssets';
export type * from './types';
