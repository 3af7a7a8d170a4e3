import { LinkError } from './types';

const REFUSED = ['javascript', 'vbscript', 'data', 'blob', 'file', 'filesystem', 'content', 'about', 'view-source'];

/** Throws for a URL that could run script here or read files, and for a text that is no complete URL. */
export function checkUrl(url: string): void {
  // A browser skips blanks and line ends before and inside the scheme; one that has any is refused.
  const scheme = url.match(/^([a-z][a-z0-9+.-]*):/i)?.[1]?.toLowerCase();
  if (!scheme || REFUSED.includes(scheme)) {
    throw new LinkError(`A link of this kind is not opened: ${scheme ?? 'no scheme'}`, 'refused');
  }
}
