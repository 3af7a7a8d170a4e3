export * from './StartupFailedScreen';
