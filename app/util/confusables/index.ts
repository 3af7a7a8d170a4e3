import { strings } from '~/locales/i18n';
import { LOOK_ALIKES } from './lookAlikes';

const ZERO_WIDTH_POINTS = ['\u200b', '\u200c', '\u200d', '\ufeff', '\u2028', '\u2029'];

/** The characters of a text that can be taken for others, or not be seen at all; in order, with repeats. */
export function collectConfusables(text: string): string[] {
  return Array.from(text).filter((point) => hasZeroWidthPoints(point) || findSimilar(point) !== undefined);
}

export function hasZeroWidthPoints(character: string): boolean {
  return ZERO_WIDTH_POINTS.includes(character);
}

/** The text as it looks: with the plain letter for each that can be taken for one. */
export const toPlainLetters = (text: string): string =>
  Array.from(text, (character) => findSimilar(character) ?? character).join('');

/** What is wrong with each of these characters, every sentence once. */
export function getConfusablesExplanations(characters: readonly string[]): string[] {
  const explanations = characters.map((character) =>
    hasZeroWidthPoints(character)
      ? strings('transaction.contains_zero_width')
      : `'${character}' ${strings('transaction.similar_to')} '${findSimilar(character)}'`,
  );
  return [...new Set(explanations)];
}

function findSimilar(point: string): string | undefined {
  // Wide, bold, circled and mathematical letters fold to their plain ones.
  const folded = point.normalize('NFKC');
  return LOOK_ALIKES.get(point) ?? (folded !== point && /^[!-~]+$/.test(folded) ? folded : LOOK_ALIKES.get(folded));
}
