export { createModuleLogger, createProjectLogger } from '@nembra/controller-host';
export * from './AppLogger';
export * from './DevLogger';
