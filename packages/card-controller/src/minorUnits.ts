/**
 * Converts amounts in a currency's smallest unit to decimal strings, working on the digits as text
 * so that long amounts lose no precision.
 */
const NO_DIGITS = 'BIF CLP DJF GNF ISK JPY KMF KRW PYG RWF UGX UYI VND VUV XAF XOF XPF'.split(' ');
const THREE_DIGITS = 'BHD IQD JOD KWD LYD OMR TND'.split(' ');

/** The number of decimal places of a currency. */
export function getCurrencyMinorUnits(currency: string): number {
  const code = currency.toUpperCase();
  if (NO_DIGITS.includes(code)) return 0;
  return THREE_DIGITS.includes(code) ? 3 : 2;
}

/** For example, 1250 in USD becomes 12.5. */
export function minorUnitsToDecimal(amount: string, currency: string): string {
  const digits = getCurrencyMinorUnits(currency);
  const sign = amount.startsWith('-') ? '-' : '';
  // Padding guarantees a digit before the point: 5 in USD becomes '005', then '0' and '05', giving
  // 0.05.
  const figures = amount.replace(/\D/g, '').padStart(digits + 1, '0');
  const whole = figures.slice(0, figures.length - digits).replace(/^0+(?=\d)/, '');
  const fraction = figures.slice(figures.length - digits).replace(/0+$/, '');
  return `${sign}${whole}${fraction && digits > 0 ? `.${fraction}` : ''}`;
}
