const MOST_LETTERS = 60;
const MOST_ENDING_LETTERS = 12;

/**
 * Sanitises a file name that a page may have chosen. The result is not a path or a hidden file, and contains no
 * invisible characters that could disguise its extension.
 */
export function toFileName(name: string): string {
  const plain = [
    ...name
      .slice(-1000)
      .replace(/[^\p{L}\p{M}\p{N} ._()-]/gu, '_')
      .replace(/^[. ]+/, ''),
  ];
  if (plain.length > MOST_LETTERS) plain.splice(MOST_LETTERS - MOST_ENDING_LETTERS, plain.length - MOST_LETTERS);
  return plain.join('').trim() || 'file';
}
