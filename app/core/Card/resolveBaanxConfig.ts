import type { BaanxConfig } from '@nembra/card-controller';
import { buildSettings } from '~/platform/build-settings';

/** The issuer's address, and the API key of this app. */
export const resolveBaanxConfig = (): BaanxConfig => ({
  apiKey: buildSettings.baanxApiKey,
  baseUrl: buildSettings.baanxUrl,
});
