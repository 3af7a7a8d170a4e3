import { isSRPLengthValid, MAX_SRP_LENGTH, SPACE_CHAR, toPhraseWords } from '~/util/mnemonic';

/** The words after an edit, and the field in which typing goes on. None: a whole phrase has arrived. */
export type PhraseEdit = { words: string[]; focus?: number };

/** What the text of one field does to the phrase: several words spread over fields, and a space moves on. */
export function changeWord(words: readonly string[], index: number, text: string): PhraseEdit {
  const pieces = toPhraseWords(text);
  const isFinished = pieces.length > 0 && /\s$/.test(text);
  if (index === 0 && isSRPLengthValid(pieces)) {
    if (!isFinished) return { words: pieces };
    return moveOn(pieces, pieces.length);
  }

  // A space before a word makes room for one that was left out.
  const isInsertion = text === `${SPACE_CHAR}${words[index]}` && pieces.length === 1;
  if (isInsertion) return { words: [...words.slice(0, index), '', ...words.slice(index)], focus: index };

  // Words beyond the longest phrase are kept: cut off unseen, they might leave the valid phrase of another wallet.
  const typed = pieces.length > 0 ? pieces : [''];
  const changed = [...words.slice(0, index), ...typed, ...words.slice(index + 1)];
  const next = index + typed.length;
  return isFinished ? moveOn(changed, next) : { words: changed, focus: next - 1 };
}

/** Backspace in an empty field takes the field away. Nothing where the key has its usual meaning. */
export function removeEmptyWord(words: readonly string[], index: number): PhraseEdit | undefined {
  if (words[index] !== '' || words.length <= 1) return undefined;
  return { words: words.filter((_, position) => position !== index), focus: Math.max(0, index - 1) };
}

function moveOn(words: string[], next: number): PhraseEdit {
  if (next >= MAX_SRP_LENGTH) return { words, focus: next - 1 };
  return { words: next < words.length ? words : [...words, ''], focus: next };
}
