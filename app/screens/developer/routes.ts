import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { AesCryptoTestForm } from './aes/AesCryptoTestForm';
import { DeveloperOptions } from './DeveloperOptions';
import { FeatureFlagOverride } from './featureFlags/FeatureFlagOverride';
import { GalleryScreen } from './GalleryScreen';

const { SETTINGS } = RouteNames;

// A production build uses `routes.production.ts` instead of this file.

export const DEVELOPER_SCREENS: ScreenTable = {
  [SETTINGS.COMPONENT_GALLERY]: { getComponent: () => GalleryScreen },
  [SETTINGS.FEATURE_FLAG_OVERRIDE]: { getComponent: () => FeatureFlagOverride },
  [SETTINGS.AES_CRYPTO_TEST_FORM]: { getComponent: () => AesCryptoTestForm },
  [SETTINGS.DEVELOPER_OPTIONS]: { getComponent: () => DeveloperOptions },
};

export { DeveloperRows } from './DeveloperRows';
