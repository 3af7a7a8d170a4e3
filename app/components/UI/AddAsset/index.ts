export { convertTrendingAssetsToImporAssets, getTokenSearchRowKey, type ImportRecord } from './search/importRecords';
export { ImportTokenViewSelectorsIDs } from './testIds';
