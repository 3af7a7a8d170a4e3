import { LinkError } from '~/platform/links';

export function checkWebAddress(url: string): void {
  if (!/^https?:\/\/[^\s/]/i.test(url)) throw new LinkError("The phone's browser opens web addresses only", 'refused');
}

/**
 * Whether a URL is the return URL or continues it. `vornel://payout` does not match `vornel://pay`, nor
 * `https://a.example.org` `https://a.example`.
 */
export function isReturnTo(returnUrl: string, url: string): boolean {
  if (!url.startsWith(returnUrl)) return false;
  // Allow "&" only after the query has begun. Before it, "&" belongs to the host or path:
  // `https://a.example&@thief.example`.
  const continuation = /[?#]/.test(returnUrl) ? /^($|[#&])/ : /^($|[/?#])/;
  return /[/?#&=]$/.test(returnUrl) || continuation.test(url.slice(returnUrl.length));
}
