/*
 * Collects build and device details for analytics; the platform is fixed, the rest comes from
 * appInfo.
 */
import { appInfo } from '~/platform/app-info';
import { getAnalyticsAppVersion } from './appVersion';

export function generateDeviceAnalyticsMetaData() {
  return {
    platform: 'android',
    currentBuildNumber: appInfo.buildNumber,
    applicationVersion: getAnalyticsAppVersion(),
    operatingSystemVersion: appInfo.osVersion,
    deviceBrand: appInfo.deviceBrand,
  };
}
