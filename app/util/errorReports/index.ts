export { Performance } from './appLaunch';
export {
  addBreadcrumb,
  type CaptureContext,
  canSendErrorReport,
  captureException,
  sendErrorReport,
  setTag,
} from './client';
export { deriveSentryEnvironment } from './deriveSentryEnvironment';
export { groupDiskSpaceSentryReport, isDiskSpaceMessage, isDiskSpaceSentryReport } from './diskSpaceSentry';
export { extractEthjsErrorMessage } from './extractEthjsErrorMessage';
export { AllProperties, type Mask, type MaskRule, maskObject } from './maskObject';
export {
  removeDeviceName,
  removeDeviceTimezone,
  removeSES,
  rewriteReport,
  sanitizeAddressesFromErrorMessages,
  sanitizeUrlsFromErrorMessages,
  simplifyErrorMessages,
} from './rewriteReport';
export { OTA_VERSION, setOtaUpdateContext } from './setOtaUpdateContext';
export { setUpErrorReports } from './setUpErrorReports';
export type * from './types';
