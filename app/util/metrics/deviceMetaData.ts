import { appInfo } from '~/platform/app-info';
import { getAnalyticsAppVersion } from './appVersion';

/** The phone and the app, as traits of their user. */
export function generateDeviceAnalyticsMetaData() {
  return {
    platform: 'android',
    currentBuildNumber: appInfo.buildNumber,
    applicationVersion: getAnalyticsAppVersion(),
    operatingSystemVersion: appInfo.osVersion,
    deviceBrand: appInfo.deviceBrand,
  };
}
