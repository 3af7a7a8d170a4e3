export * from './appLaunch';
export {
  addBreadcrumb,
  type CaptureContext,
  canSendErrorReport,
  captureException,
  sendErrorReport,
  setTag,
} from './client';
export * from './deriveSentryEnvironment';
export * from './diskSpaceSentry';
export * from './excludeEvents';
export * from './extractEthjsErrorMessage';
export * from './maskObject';
export * from './rewriteReport';
export * from './setOtaUpdateContext';
export * from './setUpErrorReports';
export type * from './types';
