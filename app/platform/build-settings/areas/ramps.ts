import { type AreaSettings, pagesOf, world } from '../environment';

export const rampsSettings = {
  /** The on-ramp API for quotes and orders, and a cached copy for its catalogue. */
  onRampUrl: [process.env.EXPO_PUBLIC_ON_RAMP_URL, `${world}/on-ramp`],
  onRampCacheUrl: [process.env.EXPO_PUBLIC_ON_RAMP_CACHE_URL, `${world}/on-ramp`],
  /** The base of the URL to which providers redirect. The app recognises that URL and never loads it. */
  onRampContentUrl: [process.env.EXPO_PUBLIC_ON_RAMP_CONTENT_URL, `${world}/on-ramp/content`],
  /** The native provider's API, and its page for card payments. */
  transakGatewayUrl: [process.env.EXPO_PUBLIC_TRANSAK_GATEWAY_URL, `${world}/transak`],
  transakWidgetUrl: [process.env.EXPO_PUBLIC_TRANSAK_WIDGET_URL, `${pagesOf('widget.transak')}/`],
  /** The native provider's website, with its terms. */
  transakSiteUrl: [process.env.EXPO_PUBLIC_TRANSAK_SITE_URL, `${pagesOf('site.transak')}`],
} satisfies AreaSettings;
