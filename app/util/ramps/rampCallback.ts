import { buildSettings } from '~/platform/build-settings';

/** The URL to which providers redirect the user at the end of a checkout. */
export const getRampCallbackBaseUrl = (): string => `${buildSettings.onRampContentUrl}/regions/fake-callback`;

/** Whether a URL is the provider's redirect, and not a longer host or path that only begins with the same text. */
export const isProviderReturn = (base: string, url: string): boolean =>
  url.startsWith(base) && /^($|[/?#])/.test(url.slice(base.length));

export const isRampCallback = (url: string): boolean => isProviderReturn(getRampCallbackBaseUrl(), url);
