/*
 * Builds the help links from the support address in the build settings, once, when the module is
 * loaded.
 */
import { buildSettings } from '~/platform/build-settings';

/**
 * The paths are appended with their own slash, so `supportUrl` must not end in one: a value ending
 * in "/" would give "//password". Each path has to match a page that exists under that address.
 */
export const HelpLinks = {
  SUPPORT: buildSettings.supportUrl,
  TERMS_OF_USE: `${buildSettings.supportUrl}/terms-of-use`,
  PASSWORD: `${buildSettings.supportUrl}/password`,
  RECOVERY_PHRASE: `${buildSettings.supportUrl}/recovery-phrase`,
  DEPRECATED_NETWORKS: `${buildSettings.supportUrl}/deprecated-networks`,
  SMART_ACCOUNTS: `${buildSettings.supportUrl}/smart-accounts`,
  HARDWARE_WALLETS: `${buildSettings.supportUrl}/hardware-wallets`,
  TOKEN_BALANCE: `${buildSettings.supportUrl}/token-balance`,
  USAGE_DATA: `${buildSettings.supportUrl}/usage-data`,
  PENDING_TRANSACTIONS: `${buildSettings.supportUrl}/pending-transactions`,
  FEATURE_REQUEST: `${buildSettings.supportUrl}/feature-request`,
  REPORT_VERDICT: `${buildSettings.supportUrl}/report-verdict`,
} as const;

/** The help page about speeding up and cancelling transactions. */
export const SPEEDUP_CANCEL_TRANSACTION_URL = HelpLinks.PENDING_TRANSACTIONS;

/** FAQ pages about earning. */
export const POOLED_STAKING_FAQ_URL = `${buildSettings.supportUrl}/pooled-staking`;
export const LENDING_FAQ_URL = `${buildSettings.supportUrl}/lending`;

/**
 * Comes from a setting of its own and does not depend on `supportUrl`.
 */
export const QX_PLAY_STORE_LINK = buildSettings.storePageUrl;
