/** Matches pasted amounts such as "1.234,50" and "1,234.50", in which only the last separator is the decimal one. */
const GROUPED = /^\d{1,3}(?:(?:\.\d{3})+,|(?:,\d{3})+\.)\d+$/;

/**
 * Converts a typed limit to a plain decimal text. A comma also counts as the decimal point, and only the first one is
 * used.
 */
export function sanitizeCustomLimit(text: string): string {
  const typed = text.replace(/[^\d.,]/g, '');
  const figures = GROUPED.test(typed) ? typed.replace(/[.,](?=.*[.,])/g, '') : typed;
  const [whole = '', ...fractions] = figures.split(/[.,]/);
  return fractions.length > 0 ? `${whole}.${fractions.join('')}` : whole;
}
