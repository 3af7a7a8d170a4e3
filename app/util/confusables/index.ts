import { strings } from '~/locales/i18n';
import { LOOK_ALIKES } from './lookAlikes';

const ZERO_WIDTH_POINTS = ['\u200b', '\u200c', '\u200d', '\ufeff', '\u2028', '\u2029'];

/** The characters of a text that look like others or are invisible, in order and with repeats. */
export function collectConfusables(text: string): string[] {
  return Array.from(text).filter((point) => hasZeroWidthPoints(point) || findSimilar(point) !== undefined);
}

export function hasZeroWidthPoints(character: string): boolean {
  return ZERO_WIDTH_POINTS.includes(character);
}

/** Replaces each character by the plain letter that it looks like. */
export const toPlainLetters = (text: string): string =>
  Array.from(text, (character) => findSimilar(character) ?? character).join('');

/** Explains what is wrong with each of these characters, without repeats. */
export function getConfusablesExplanations(characters: readonly string[]): string[] {
  const explanations = characters.map((character) =>
    hasZeroWidthPoints(character)
      ? strings('transaction.contains_zero_width')
      : `'${character}' ${strings('transaction.similar_to')} '${findSimilar(character)}'`,
  );
  return [...new Set(explanations)];
}

function findSimilar(point: string): string | undefined {
  // NFKC turns wide, bold, circled and mathematical letters into plain ones.
  const folded = point.normalize('NFKC');
  return LOOK_ALIKES.get(point) ?? (folded !== point && /^[!-~]+$/.test(folded) ? folded : LOOK_ALIKES.get(folded));
}
