/** "1.234,50" and "1,234.50", as they are pasted: only the last mark can be the decimal one. */
const GROUPED = /^\d{1,3}(?:(?:\.\d{3})+,|(?:,\d{3})+\.)\d+$/;

/** A typed limit as a plain decimal text: a comma is a decimal point too, and only the first one counts. */
export function sanitizeCustomLimit(text: string): string {
  const typed = text.replace(/[^\d.,]/g, '');
  const figures = GROUPED.test(typed) ? typed.replace(/[.,](?=.*[.,])/g, '') : typed;
  const [whole = '', ...fractions] = figures.split(/[.,]/);
  return fractions.length > 0 ? `${whole}.${fractions.join('')}` : whole;
}
