import { getHost } from './browser/addresses';

/** The scheme of a link in lower case, without its colon. */
export function getURLProtocol(url: string): string | undefined {
  return /^([a-z][a-z\d+.-]*):/i.exec(url)?.[1]?.toLowerCase();
}

/** The host in punycode, with its port; undefined for a text that is not a web address. */
export const getHostFromUrl = (url: string | undefined): string | undefined => getHost(url ?? '');
