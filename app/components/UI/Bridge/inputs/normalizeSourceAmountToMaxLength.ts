import { trimTrailingZeros } from '~/util/swaps';

/** So many characters of an amount fit into its card. */
export const MAX_INPUT_LENGTH = 18;

/** Shortens an amount by its last decimals. It is cut, never rounded, and a whole digit is never lost. */
export function normalizeSourceAmountToMaxLength(amount: string, maxLength: number): string {
  const text = trimTrailingZeros(amount);
  const [whole = '', fraction] = text.split('.');
  if (text.length <= maxLength || fraction === undefined || whole.length > maxLength) return text;
  const decimals = maxLength - whole.length - 1;
  return decimals <= 0 ? whole : trimTrailingZeros(`${whole}.${fraction.slice(0, decimals)}`);
}
