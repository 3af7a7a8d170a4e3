import { isRampCallback } from '~/util/ramps';

/**
 * What an error status of an address means for a checkout. Whoever has come as far as the address of the return has paid,
 * whatever answers there, and a phone tells the status before it says where its page has gone: the order tells the rest.
 */
export function judgePageError(url: string, initialUrl: string): 'returned' | 'failed' | 'harmless' {
  if (isRampCallback(url)) return 'returned';
  return url === initialUrl ? 'failed' : 'harmless';
}
