export * from './FirstScreen';
export * from './StartupFailedScreen';
