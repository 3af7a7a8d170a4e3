export * from './assetChains';
export * from './assetToToken';
export * from './changeTexts';
export * from './computeBuySourceToken';
export * from './getAssetNavigationParams';
export * from './sortAssets';
export * from './tokenIds';
export * from './tokenImageUrls';
export type * from './types';
