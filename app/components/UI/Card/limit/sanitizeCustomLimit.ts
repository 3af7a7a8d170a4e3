/** A typed limit as a plain decimal text: a comma is a decimal point too, and only the first one counts. */
export function sanitizeCustomLimit(text: string): string {
  const figures = text.replaceAll(',', '.').replace(/[^\d.]/g, '');
  const [whole = '', ...fractions] = figures.split('.');
  return fractions.length > 1 ? `${whole}.${fractions.join('')}` : figures;
}
