import { LinkError } from '~/platform/links';

export function checkWebAddress(url: string): void {
  if (!/^https?:\/\/[^\s/]/i.test(url)) throw new LinkError("The phone's browser opens web addresses only", 'refused');
}

/** `vornel://pay` is not returned to by `vornel://payout`, nor `https://a.example` by `https://a.example.org`. */
export function isReturnTo(returnUrl: string, url: string): boolean {
  if (!url.startsWith(returnUrl)) return false;
  // Before the query, "&" is a letter of the host or the path: `https://a.example&@thief.example`.
  const continuation = /[?#]/.test(returnUrl) ? /^($|[#&])/ : /^($|[/?#])/;
  return /[/?#&=]$/.test(returnUrl) || continuation.test(url.slice(returnUrl.length));
}
