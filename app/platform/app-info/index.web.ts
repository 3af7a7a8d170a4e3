import { simulatedPhone } from '~/platform/simulated-phone';
import type { AppInfo } from './types';

export type { AppInfo } from './types';

// The web bundler puts the app's configuration here; tests run without it.
const { version = '1.0.0' } = JSON.parse(process.env.APP_MANIFEST || '{}');

export const appInfo: AppInfo = {
  bundleId: 'com.vornel.wallet',
  version,
  buildNumber: '1',
  deviceBrand: 'Browser',
  deviceModel: 'Browser',
  get osName() {
    return simulatedPhone.settings.system.name;
  },
  get osVersion() {
    return simulatedPhone.settings.system.version;
  },
};
