import { appInfo } from '~/platform/app-info';
import { getAnalyticsAppVersion } from './appVersion';

/** Details of the phone and the app, as user traits. */
export function generateDeviceAnalyticsMetaData() {
  return {
    platform: 'android',
    currentBuildNumber: appInfo.buildNumber,
    applicationVersion: getAnalyticsAppVersion(),
    operatingSystemVersion: appInfo.osVersion,
    deviceBrand: appInfo.deviceBrand,
  };
}
