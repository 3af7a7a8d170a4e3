import type { BaanxConfig } from '@nembra/card-controller';
import { buildSettings } from '~/platform/build-settings';

/** Where the issuer is, and the key by which it knows this app. */
export const resolveBaanxConfig = (): BaanxConfig => ({
  apiKey: buildSettings.baanxApiKey,
  baseUrl: buildSettings.baanxUrl,
});
