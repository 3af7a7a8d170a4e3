export const APY_DIGIT_MIN = 1;
export const APY_DIGIT_MAX = 3;

/** The number of digits for which the introduction reserves space. */
export function apyDigitCount(apyText: string): number {
  const digits = apyText.replace(/[^0-9]/gu, '').length;
  return Math.min(APY_DIGIT_MAX, Math.max(APY_DIGIT_MIN, digits));
}
