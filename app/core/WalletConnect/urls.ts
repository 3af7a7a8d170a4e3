import { AppLogger } from '~/util/logger';

/** The host of an address, or what stands before the port of a text that is none. */
export function getHostname(url: string | undefined): string {
  if (!url) return '';
  if (url.includes('://') && URL.canParse(url)) return new URL(url).hostname;
  return url.split(':')[0] ?? url;
}

/** An address that can be opened; the empty text for one that cannot. */
export function normalizeDappUrl(url: unknown, protocol = 'https://'): string {
  const text = typeof url === 'string' ? url.trim() : '';
  if (!text) return '';
  const whole = text.includes('://') ? text : protocol + text;
  if (URL.canParse(whole)) return whole;
  AppLogger.log('A dapp has no valid address');
  return '';
}
