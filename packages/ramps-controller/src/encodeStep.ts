/** One step of a path. The dots that lead out of it stay as they are when they are encoded, so they are refused. */
export function encodeStep(code: string): string {
  if (/^\.{0,2}$/.test(code)) throw new Error('No region, provider or order has such a code');
  return encodeURIComponent(code);
}
