export * from './LoggingController';
