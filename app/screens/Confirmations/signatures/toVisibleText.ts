import { INVISIBLE_SIGNS } from '@nembra/primitives';

// The joiners and the emoji selector stay as they are: emoji and several scripts are written with them.
const KEPT = ['\n', '\t', '\u200c', '\u200d', '\ufe0f'];

/** A site's text with its invisible signs made visible: they could turn it round, or hide a part of what is signed. */
export function toVisibleText(text: string): string {
  return text
    .replace(/\r\n/g, '\n')
    .replace(INVISIBLE_SIGNS, (sign) =>
      KEPT.includes(sign) ? sign : `\\u${sign.codePointAt(0)?.toString(16).padStart(4, '0')}`,
    )
    .replace(/\n(\s*\n){2,}/g, '\n\n');
}
