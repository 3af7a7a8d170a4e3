import { LinkError } from '~/platform/links';

export function checkWebAddress(url: string): void {
  if (!/^https?:\/\/[^\s/]/i.test(url)) throw new LinkError("The phone's browser opens web addresses only", 'refused');
}

/** `vornel://pay` is not returned to by `vornel://payout`, nor `https://a.example` by `https://a.example.org`. */
export function isReturnTo(returnUrl: string, url: string): boolean {
  return url.startsWith(returnUrl) && (returnUrl.endsWith('/') || /^($|[/?#&])/.test(url.slice(returnUrl.length)));
}
