import {
  formatSeedPhraseToSingleLine,
  isSRPLengthValid,
  MAX_SRP_LENGTH,
  SPACE_CHAR,
  toPhraseWords,
} from '~/util/mnemonic';

/** The words after an edit, and the field to focus. Without `focus`, a whole phrase was entered. */
export type PhraseEdit = { words: string[]; focus?: number };

/**
 * Applies the new text of one field to the phrase. Several words are spread over fields, and a space moves on to the
 * next one.
 */
export function changeWord(words: readonly string[], index: number, text: string): PhraseEdit {
  const pieces = toPhraseWords(text);
  const isFinished = pieces.length > 0 && formatSeedPhraseToSingleLine(text).endsWith(SPACE_CHAR);
  if (index === 0 && isSRPLengthValid(pieces)) {
    if (!isFinished) return { words: pieces };
    return moveOn(pieces, pieces.length);
  }

  // A space typed before a word inserts an empty field for a missing word.
  const isInsertion = text === `${SPACE_CHAR}${words[index]}` && pieces.length === 1;
  if (isInsertion) return { words: [...words.slice(0, index), '', ...words.slice(index)], focus: index };

  // Keep words beyond the maximum length: cutting them off could leave the valid phrase of another wallet.
  const typed = pieces.length > 0 ? pieces : [''];
  const changed = [...words.slice(0, index), ...typed, ...words.slice(index + 1)];
  const next = index + typed.length;
  return isFinished ? moveOn(changed, next) : { words: changed, focus: next - 1 };
}

/** Removes an empty field on backspace. Undefined when the key should act as usual. */
export function removeEmptyWord(words: readonly string[], index: number): PhraseEdit | undefined {
  if (words[index] !== '' || words.length <= 1) return undefined;
  return { words: words.filter((_, position) => position !== index), focus: Math.max(0, index - 1) };
}

function moveOn(words: string[], next: number): PhraseEdit {
  if (next >= MAX_SRP_LENGTH) return { words, focus: next - 1 };
  return { words: next < words.length ? words : [...words, ''], focus: next };
}
