// The two joiners stay as they are: emoji and several scripts are written with them.
const INVISIBLE = /(?![\n\t\u200c\u200d])[\p{Cc}\p{Cf}\u2028\u2029]/gu;

/** A site's text with its invisible signs made visible: they could turn it round, or hide a part of what is signed. */
export function toVisibleText(text: string): string {
  return text
    .replace(/\r\n/g, '\n')
    .replace(INVISIBLE, (sign) => `\\u${sign.codePointAt(0)?.toString(16).padStart(4, '0')}`)
    .replace(/\n(\s*\n){2,}/g, '\n\n');
}
