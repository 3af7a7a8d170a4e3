import { INVISIBLE_SIGNS } from '@nembra/primitives';

// Joiners and the emoji selector are kept, because emoji and several scripts need them.
const KEPT = ['\n', '\t', '\u200c', '\u200d', '\ufe0f'];

/** Makes invisible characters in a site's text visible: they could reverse it, or hide a part of what is signed. */
export function toVisibleText(text: string): string {
  return text
    .replace(/\r\n/g, '\n')
    .replace(INVISIBLE_SIGNS, (sign) =>
      KEPT.includes(sign) ? sign : `\\u${sign.codePointAt(0)?.toString(16).padStart(4, '0')}`,
    )
    .replace(/\n(\s*\n){2,}/g, '\n\n');
}
