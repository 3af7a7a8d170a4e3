export * from './AppStateEventProcessor';
