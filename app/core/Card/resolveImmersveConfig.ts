import type { ImmersveConfig } from '@nembra/card-controller';
import { buildSettings } from '~/platform/build-settings';

/** The second issuer's address, and the site that users sign in to there. */
export const resolveImmersveConfig = (): ImmersveConfig => ({
  baseUrl: buildSettings.immersveUrl,
  clientApplicationId: buildSettings.immersveClientApplicationId,
  appUrl: `https://${buildSettings.universalLinkHost}`,
});
