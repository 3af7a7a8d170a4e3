import { AppLogger } from '~/util/logger';

/** Returns the host of an address, or the text before the port if it is no valid address. */
export function getHostname(url: string | undefined): string {
  if (!url) return '';
  if (url.includes('://') && URL.canParse(url)) return new URL(url).hostname;
  return url.split(':')[0] ?? url;
}

/** Returns an address that can be opened, or an empty text if there is none. */
export function normalizeDappUrl(url: unknown, protocol = 'https://'): string {
  const text = typeof url === 'string' ? url.trim() : '';
  if (!text) return '';
  const whole = text.includes('://') ? text : protocol + text;
  if (URL.canParse(whole)) return whole;
  AppLogger.log('A dapp has no valid address');
  return '';
}
