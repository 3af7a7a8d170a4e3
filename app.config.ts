import type { ExpoConfig } from 'expo/config';

// A release that lacks a setting fails here, while it is built, and not on somebody's phone.
const { pushServicesFile, universalLinkHosts, updatesSettings } = require('tsx/cjs/api').require(
  './app/platform/build-settings/index.ts',
  __filename,
);

const { brandColor } = require('tsx/cjs/api').require('./packages/design-system/src/tokens/brandColor.ts', __filename);
const launcherMark = './app/images/branding/launcher-mark.png';
// Only the theme's ground: the app's own loader draws the mark onto it.
const splashOn = (backgroundColor: string) => ({ backgroundColor, image: './app/images/branding/blank.png' });

const version = '1.0.0';

const config: ExpoConfig = {
  name: 'Vornel',
  slug: 'vornel',
  // The app's own links under both names, and those that any wallet can open.
  scheme: ['vornel', 'nembra', 'ethereum', 'wc', 'dapp'],
  version,
  // A downloaded script runs only with the native code of this version. Raise the version when native code changes.
  runtimeVersion: version,
  updates: (updatesSettings.url &&
    updatesSettings.certificateFile && {
      url: updatesSettings.url,
      codeSigningCertificate: updatesSettings.certificateFile,
      codeSigningMetadata: { keyid: 'main', alg: 'rsa-v1_5-sha256' },
      // The user asks, on the page about the app.
      checkAutomatically: 'NEVER',
    }) || { enabled: false },
  orientation: 'portrait',
  userInterfaceStyle: 'automatic',
  platforms: ['android', 'web'],
  android: {
    package: 'com.vornel.wallet',
    adaptiveIcon: { foregroundImage: launcherMark, monochromeImage: launcherMark, backgroundColor: brandColor.ink },
    allowBackup: false,
    googleServicesFile: pushServicesFile,
    intentFilters: [
      {
        action: 'VIEW',
        // Android asks each host whether this app may open its links.
        autoVerify: true,
        data: universalLinkHosts.map((host: string) => ({ scheme: 'https', host })),
        category: ['BROWSABLE', 'DEFAULT'],
      },
    ],
    permissions: ['android.permission.BLUETOOTH_CONNECT', 'android.permission.POST_NOTIFICATIONS'],
    // Libraries ask for these. A wallet has no business with other apps' files or windows, nor with the name of a Wi-Fi,
    // and shows no notification at a time of its own that would have to outlive the phone's restart.
    blockedPermissions: [
      'android.permission.ACCESS_WIFI_STATE',
      'android.permission.READ_EXTERNAL_STORAGE',
      'android.permission.WRITE_EXTERNAL_STORAGE',
      'android.permission.READ_MEDIA_IMAGES',
      'android.permission.RECEIVE_BOOT_COMPLETED',
      'android.permission.SYSTEM_ALERT_WINDOW',
    ],
  },
  plugins: [
    './tools/android-manifest.cjs',
    './tools/google-wallet.cjs',
    './tools/library-mends/index.cjs',
    ['expo-camera', { recordAudioAndroid: false }],
    // What it finds are devices of the phone's owner, and says nothing about where they are.
    ['react-native-ble-plx', { isBackgroundEnabled: false, neverForLocation: true }],
    ['expo-notifications', { icon: launcherMark, color: brandColor.ink }],
    ['expo-splash-screen', { ...splashOn(brandColor.white), dark: splashOn(brandColor.grey900) }],
  ],
  web: { bundler: 'metro', output: 'single' },
};

export default config;
