import { nativeApplicationVersion, nativeBuildVersion } from 'expo-application';
import { modelName, osName, osVersion } from 'expo-device';
import type { AppInfo } from './types';

export * from './types';

export const appInfo: AppInfo = {
  version: nativeApplicationVersion ?? '',
  buildNumber: nativeBuildVersion ?? '',
  deviceModel: modelName ?? '',
  osName: osName ?? '',
  osVersion: osVersion ?? '',
};
