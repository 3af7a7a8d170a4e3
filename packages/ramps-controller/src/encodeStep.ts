/** Encodes one segment of a path. Dots are not encoded and would lead out of the path, so "." and ".." are refused. */
export function encodeStep(code: string): string {
  if (/^\.{0,2}$/.test(code)) throw new Error('No region, provider or order has such a code');
  return encodeURIComponent(code);
}
