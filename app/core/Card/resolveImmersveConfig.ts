import type { ImmersveConfig } from '@nembra/card-controller';
import { buildSettings } from '~/platform/build-settings';

/** Where the second issuer is, and for which site people sign in there. */
export const resolveImmersveConfig = (): ImmersveConfig => ({
  baseUrl: buildSettings.immersveUrl,
  clientApplicationId: buildSettings.immersveClientApplicationId,
  appUrl: `https://${buildSettings.universalLinkHost}`,
});
