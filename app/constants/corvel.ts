import { buildSettings } from '~/platform/build-settings';

/** The page that explains the protection of covered transactions. */
export const CORVEL_WEBSITE_URL = buildSettings.corvelWebsiteUrl;
