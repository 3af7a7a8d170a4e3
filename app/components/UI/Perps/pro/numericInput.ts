/**
 * Cleans a typed number and uses a point as decimal mark, since some keyboards only offer a comma. A pasted "1,234" is
 * ambiguous and refused.
 */
export function normalizeNumericTextInput(
  typed: string,
  previous: string,
  decimals: number,
): { ok: true; value: string } | { ok: false } {
  const isPasted = Math.abs(typed.length - previous.length) > 1;
  if (isPasted && /,\d{3}$/.test(typed.trim())) return { ok: false };
  const value = typed.trim().replace(',', '.');
  const [, fraction = ''] = value.split('.');
  const isFigure = /^\d*\.?\d*$/.test(value) && fraction.length <= decimals && !(value.includes('.') && decimals === 0);
  return isFigure ? { ok: true, value: value.replace(/^\./, '0.').replace(/^0+(?=\d)/, '') } : { ok: false };
}

/** Removes a trailing point or trailing zeros, as in "1." or "0.50", when the field loses focus. */
export const finalizeNumericTextInput = (text: string): string =>
  text.includes('.') ? text.replace(/0+$/, '').replace(/\.$/, '') : text;
