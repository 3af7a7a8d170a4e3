export * from './search/importRecords';
export * from './testIds';
