export { AppLockManager } from './AppLockManager';
