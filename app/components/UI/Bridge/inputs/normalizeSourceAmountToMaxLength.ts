import { trimTrailingZeros } from '~/util/swaps';

/** The number of characters that fit into the card. */
export const MAX_INPUT_LENGTH = 18;

/** Shortens an amount by cutting off decimals. It is never rounded, and no digit before the point is lost. */
export function normalizeSourceAmountToMaxLength(amount: string, maxLength: number): string {
  const text = trimTrailingZeros(amount);
  const [whole = '', fraction] = text.split('.');
  if (text.length <= maxLength || fraction === undefined || whole.length > maxLength) return text;
  const decimals = maxLength - whole.length - 1;
  return decimals <= 0 ? whole : trimTrailingZeros(`${whole}.${fraction.slice(0, decimals)}`);
}
