import { buildSettings } from '~/platform/build-settings';

/** Pages of the support site. */
export const HelpLinks = {
  SUPPORT: buildSettings.supportUrl,
  PASSWORD: `${buildSettings.supportUrl}/password`,
  RECOVERY_PHRASE: `${buildSettings.supportUrl}/recovery-phrase`,
} as const;
