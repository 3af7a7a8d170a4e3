import { buildSettings } from '~/platform/build-settings';

/** Where the providers send the user when a checkout ends. */
export const getRampCallbackBaseUrl = (): string => `${buildSettings.onRampContentUrl}/regions/fake-callback`;

/** Tells the provider's return from an address that only begins alike. */
export const isProviderReturn = (base: string, url: string): boolean =>
  url.startsWith(base) && /^($|[/?#])/.test(url.slice(base.length));

export const isRampCallback = (url: string): boolean => isProviderReturn(getRampCallbackBaseUrl(), url);
