export * from './assetChains';
export * from './assetToToken';
export * from './changeTexts';
export * from './sortAssets';
export type * from './types';
export * from './computeBuySourceToken';
export * from './getAssetNavigationParams';
export * from './tokenIds';
export * from './tokenImageUrls';
