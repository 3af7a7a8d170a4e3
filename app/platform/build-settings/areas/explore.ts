import { type AreaSettings, pagesOf, world } from '../environment';

export const exploreSettings = {
  sitesUrl: [process.env.EXPO_PUBLIC_SITES_URL, `${world}/sites/v1/sites`],
  /** The wallet's own web pages, such as those about a network. */
  webPortalUrl: [process.env.EXPO_PUBLIC_WEB_PORTAL_URL, pagesOf('portal.sites')],
} satisfies AreaSettings;
