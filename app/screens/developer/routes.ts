import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { FeatureFlagOverride } from './featureFlags/FeatureFlagOverride';
import { GalleryScreen } from './GalleryScreen';

// A production build takes `routes.production.ts` in place of this file.

export const DEVELOPER_SCREENS: ScreenTable = {
  [RouteNames.SETTINGS.COMPONENT_GALLERY]: { getComponent: () => GalleryScreen },
  [RouteNames.SETTINGS.FEATURE_FLAG_OVERRIDE]: { getComponent: () => FeatureFlagOverride },
};

export { DeveloperOptions } from './DeveloperOptions';
