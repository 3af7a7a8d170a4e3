import { LinkError } from './types';

const REFUSED = ['javascript', 'vbscript', 'data', 'blob', 'file', 'filesystem', 'content', 'about', 'view-source'];

/** Throws for an incomplete URL, and for one that could run a script in the app or read files. */
export function checkUrl(url: string): void {
  // Browsers ignore spaces and line breaks before and inside the scheme, so reject a URL that contains them.
  const scheme = url.match(/^([a-z][a-z0-9+.-]*):/i)?.[1]?.toLowerCase();
  if (!scheme || REFUSED.includes(scheme)) {
    throw new LinkError(`A link of this kind is not opened: ${scheme ?? 'no scheme'}`, 'refused');
  }
}
