import { buildSettings } from '~/platform/build-settings';

/** The page that explains the protection for covered transactions. */
export const CORVEL_WEBSITE_URL = buildSettings.corvelWebsiteUrl;
