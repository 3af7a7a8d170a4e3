/*
 * Reads the details of the app and the device once, when the module loads, and replaces each
 * missing value with an empty string.
 */
import { applicationId, nativeApplicationVersion, nativeBuildVersion } from 'expo-application';
import { brand, modelName, osName, osVersion } from 'expo-device';
import type { AppInfo } from './types';

export type { AppInfo } from './types';

export const appInfo: AppInfo = {
  bundleId: applicationId ?? '',
  version: nativeApplicationVersion ?? '',
  buildNumber: nativeBuildVersion ?? '',
  deviceBrand: brand ?? '',
  deviceModel: modelName ?? '',
  osName: osName ?? '',
  osVersion: osVersion ?? '',
};
