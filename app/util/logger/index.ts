export { createModuleLogger, createProjectLogger } from '@nembra/controller-host';
export { AppLogger, type ErrorContext } from './AppLogger';
export { DevLogger, showDebugLogs } from './DevLogger';
