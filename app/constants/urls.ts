import { buildSettings } from '~/platform/build-settings';

/** Pages of the support site. */
export const HelpLinks = {
  SUPPORT: buildSettings.supportUrl,
  TERMS_OF_USE: `${buildSettings.supportUrl}/terms-of-use`,
  PASSWORD: `${buildSettings.supportUrl}/password`,
  RECOVERY_PHRASE: `${buildSettings.supportUrl}/recovery-phrase`,
  DEPRECATED_NETWORKS: `${buildSettings.supportUrl}/deprecated-networks`,
  SMART_ACCOUNTS: `${buildSettings.supportUrl}/smart-accounts`,
  TOKEN_BALANCE: `${buildSettings.supportUrl}/token-balance`,
  REPORT_VERDICT: `${buildSettings.supportUrl}/report-verdict`,
} as const;

export const STORE_PAGE_URL = 'https://play.google.com/store/apps/details?id=com.vornel.wallet';
