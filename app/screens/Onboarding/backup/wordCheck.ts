import { shuffle } from '~/util/shuffle';

const GAP_COUNT = 3;

/** A phrase with gaps, and the missing words. A phrase may repeat a word, so a choice is identified by its index. */
export type WordCheck = {
  words: readonly string[];
  /** The positions to fill, in ascending order. */
  gaps: readonly number[];
  choices: readonly string[];
  /** The index of the choice placed at each position. */
  placed: Readonly<Record<number, number | undefined>>;
  selected?: number;
};

export function createWordCheck(words: readonly string[]): WordCheck {
  const gaps = shuffle([...words.keys()])
    .slice(0, GAP_COUNT)
    .sort((left, right) => left - right);
  const missing = words.filter((_, position) => gaps.includes(position));
  const shuffled = shuffle(missing);
  // Pressing the choices from left to right must not solve the check.
  const isInOrder = shuffled.every((word, index) => word === missing[index]);
  return { words, gaps, choices: isInOrder ? [...shuffled.slice(1), ...shuffled.slice(0, 1)] : shuffled, placed: {} };
}

/** Selects a gap, and removes the word placed there. */
export function pressCell(check: WordCheck, position: number): WordCheck {
  if (!check.gaps.includes(position)) return check;
  return { ...check, placed: { ...check.placed, [position]: undefined }, selected: position };
}

/** Puts a choice into the selected gap, or else the first empty one; removes it if it is already placed. */
export function pressChoice(check: WordCheck, choice: number): WordCheck {
  const position = findPlacement(check, choice);
  if (position !== undefined) return pressCell(check, position);
  const target = getTargetGap(check);
  if (target === undefined || check.choices[choice] === undefined) return check;
  const empty = getEmptyGaps(check);
  return {
    ...check,
    placed: { ...check.placed, [target]: choice },
    selected: empty.find((gap) => gap > target) ?? empty[0],
  };
}

/** The position for the next choice; undefined when all gaps are filled. */
export function getTargetGap(check: WordCheck): number | undefined {
  const empty = getEmptyGaps(check);
  return empty.find((gap) => gap === check.selected) ?? empty[0];
}

export const findPlacement = ({ gaps, placed }: WordCheck, choice: number) =>
  gaps.find((gap) => placed[gap] === choice);

export function getPlacedWord({ choices, placed }: WordCheck, position: number): string | undefined {
  const choice = placed[position];
  return choice === undefined ? undefined : choices[choice];
}

export const isSolved = (check: WordCheck) => check.gaps.every((gap) => getPlacedWord(check, gap) === check.words[gap]);

const getEmptyGaps = ({ gaps, placed }: WordCheck) => gaps.filter((gap) => placed[gap] === undefined);
