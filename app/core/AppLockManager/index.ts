export * from './AppLockManager';
