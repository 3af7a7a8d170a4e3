/**
 * The form in which searches compare a text: in small letters and without accents. `toLowerCase` alone writes the
 * Turkish "İ" as an "i" with a second dot, which nobody types.
 */
export const toSearchText = (text: string): string =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase()
    .replaceAll('ı', 'i')
    .replaceAll('đ', 'd');
