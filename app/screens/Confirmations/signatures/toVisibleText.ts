/** A site's text with its invisible signs made visible: they could turn it round, or hide a part of what is signed. */
export function toVisibleText(text: string): string {
  return text
    .replace(/\r\n/g, '\n')
    .replace(/[\p{Cc}\u200e\u200f\u061c\u202a-\u202e\u2066-\u2069]/gu, (sign) =>
      sign === '\n' || sign === '\t' ? sign : `\\u${sign.charCodeAt(0).toString(16).padStart(4, '0')}`,
    )
    .replace(/\n(\s*\n){2,}/g, '\n\n');
}
