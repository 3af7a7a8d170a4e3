import { type AreaSettings, pagesOf, world } from '../environment';

export const rampsSettings = {
  /** Quotes and orders of the on-ramp API, and its catalogue, which may come from a cache. */
  onRampUrl: [process.env.EXPO_PUBLIC_ON_RAMP_URL, `${world}/on-ramp`],
  onRampCacheUrl: [process.env.EXPO_PUBLIC_ON_RAMP_CACHE_URL, `${world}/on-ramp`],
  /** Below it lies the address to which the providers lead back. The app knows that address and never opens it. */
  onRampContentUrl: [process.env.EXPO_PUBLIC_ON_RAMP_CONTENT_URL, `${world}/on-ramp/content`],
  /** The native provider: its API, and the page where a card is paid with. */
  transakGatewayUrl: [process.env.EXPO_PUBLIC_TRANSAK_GATEWAY_URL, `${world}/transak`],
  transakWidgetUrl: [process.env.EXPO_PUBLIC_TRANSAK_WIDGET_URL, `${pagesOf('widget.transak')}/`],
  /** Its site, with its terms. */
  transakSiteUrl: [process.env.EXPO_PUBLIC_TRANSAK_SITE_URL, `${pagesOf('site.transak')}`],
} satisfies AreaSettings;
