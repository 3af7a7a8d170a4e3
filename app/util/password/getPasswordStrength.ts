/** The least entropy, in bits, for each score. */
const SCORE_BITS = [16, 34, 50, 70];
export const MAX_PASSWORD_STRENGTH = SCORE_BITS.length;

const ALPHABETS: [pattern: RegExp, size: number][] = [
  [/[a-z]/, 26],
  [/[A-Z]/, 26],
  [/\d/, 10],
  [/[^a-z\d]/i, 20],
];
const FIRST_GUESSES =
  /p[a@]ssw[o0]rd|qwerty(uiop)?|asdf(ghjkl)?|letmein|iloveyou|welcome|vornel|wallet|bitcoin|crypto/gi;

/**
 * Estimates a password's strength from 0 to `MAX_PASSWORD_STRENGTH`. Common words, repeats and runs such as "abc" count
 * for little.
 */
export function getPasswordStrength(password: string): number {
  const alphabetSize = ALPHABETS.reduce((sum, [pattern, size]) => sum + (pattern.test(password) ? size : 0), 0);
  const unrepeated = password.replace(FIRST_GUESSES, '*').replace(/(.+?)\1+/g, '$1');
  const surprises = [...unrepeated].filter((_, index, signs) => !continuesRun(signs, index));
  const bits = surprises.length * Math.log2(Math.max(alphabetSize, 1));
  return SCORE_BITS.filter((least) => bits >= least).length;
}

/** Whether a character continues a run, as the "c" of "abc" or the "2" of "321" does. */
function continuesRun(signs: string[], index: number): boolean {
  const codeAt = (position: number) => signs[position]?.codePointAt(0) ?? Number.NaN;
  return Math.abs(codeAt(index) - codeAt(index - 1)) === 1;
}
