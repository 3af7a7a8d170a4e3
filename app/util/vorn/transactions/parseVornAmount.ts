const MOST_DECIMALS = 255;

/** Parses a typed amount such as "1.5" to the token's smallest unit. Zero is accepted. */
export function parseVornAmount(text: string, decimals: number): bigint {
  const [, whole = '', fraction = ''] = /^(?=\.?\d)(\d{0,78})(?:\.(\d{0,300}))?$/.exec(text.trim()) ?? [];
  const isNumber = whole !== '' || fraction !== '';
  if (!isNumber || !Number.isSafeInteger(decimals) || decimals < 0 || decimals > MOST_DECIMALS) {
    throw new Error('Invalid VORN amount');
  }
  if (fraction.length > decimals) throw new Error(`VORN amount has more than ${decimals} decimal places`);
  return BigInt(whole + fraction.padEnd(decimals, '0'));
}
