export * from './addPopularNetwork';
export * from './multichainBlockExplorer';
export * from './switchNetwork';
