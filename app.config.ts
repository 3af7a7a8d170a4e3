import type { ExpoConfig } from 'expo/config';

const config: ExpoConfig = {
  name: 'Vornel',
  slug: 'vornel',
  scheme: 'vornel',
  version: '1.0.0',
  orientation: 'portrait',
  userInterfaceStyle: 'automatic',
  platforms: ['android', 'web'],
  android: { package: 'com.vornel.wallet', allowBackup: false },
  web: { bundler: 'metro', output: 'single' },
};

export default config;
