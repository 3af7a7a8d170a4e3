/** Reads an amount of money in local notation: "1.234,56 EUR" is 1234.56. Returns NaN if there is none. */
export function parseLocaleFiatString(text: string): number {
  const figure = text.replace(/[^\d.,-]/g, '');
  const lastComma = figure.lastIndexOf(',');
  const lastPoint = figure.lastIndexOf('.');
  const withCommaAsPoint = () => figure.replaceAll('.', '').replace(',', '.');
  if (lastComma < 0) return Number.parseFloat(figure);
  if (lastPoint > lastComma) return Number.parseFloat(figure.replaceAll(',', ''));
  if (lastPoint >= 0 || /,\d{1,2}$/.test(figure)) return Number.parseFloat(withCommaAsPoint());
  return Number.parseFloat(figure.replaceAll(',', ''));
}
