export * from './stopClock';
export * from './TestRootMessenger';
