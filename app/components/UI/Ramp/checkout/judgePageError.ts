import { isRampCallback } from '~/util/ramps';

/**
 * Whether an HTTP error ends the checkout. A user who has reached the return address has paid, whatever the server
 * answers there, and the phone may report the error before the navigation: the order tells the result.
 */
export function judgePageError(url: string, initialUrl: string): 'returned' | 'failed' | 'harmless' {
  if (isRampCallback(url)) return 'returned';
  return url === initialUrl ? 'failed' : 'harmless';
}
