const MOST_LETTERS = 60;
const MOST_ENDING_LETTERS = 12;

/** A page may have chosen the name. It is never a path, never hidden, and hides no letters, nor its ending. */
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
