import { wordlist } from '@scure/bip39/wordlists/english';

export const SRP_LENGTHS = [12, 15, 18, 21, 24];
export const MAX_SRP_LENGTH = Math.max(...SRP_LENGTHS);
export const SPACE_CHAR = ' ';

/** A digit inside a word is kept, so that a misread word such as "app1e" stays one word and can be corrected. */
const RECOVERY_PHRASE_WORD = /\p{L}[\p{L}\p{M}\p{N}]*/gu;

const KNOWN_WORDS = new Set(wordlist);
const MAX_SUGGESTIONS = 6;

export function checkValidSeedWord(word: string): boolean {
  return KNOWN_WORDS.has(word);
}

export function getTrimmedSeedPhraseWords(words: readonly string[]): string[] {
  return words.map((word) => word.trim()).filter(Boolean);
}

export function getTrimmedSeedPhraseLength(words: readonly string[]): number {
  return getTrimmedSeedPhraseWords(words).length;
}

export function isSRPLengthValid(words: readonly string[]): boolean {
  return SRP_LENGTHS.includes(getTrimmedSeedPhraseLength(words));
}

/** Whether to show a single large field: the user is typing the first word, or can still paste the whole phrase. */
export function isFirstInput(words: readonly string[]): boolean {
  return words.length <= 1;
}

/** Joins the words to the text that the keyring expects. */
export function toPhraseText(words: readonly string[]): string {
  return getTrimmedSeedPhraseWords(words).join(SPACE_CHAR);
}

/**
 * Replaces line breaks and runs of white space by one space. A trailing space is kept, because it ends the last word.
 */
export function formatSeedPhraseToSingleLine(text: string): string {
  return text.replace(/\s+/g, SPACE_CHAR);
}

/** Returns the words of a phrase in lower case, with single spaces between them and without numbers or commas. */
export function parseSeedPhrase(text: string | undefined): string {
  return (text?.toLowerCase().match(RECOVERY_PHRASE_WORD) ?? []).join(SPACE_CHAR);
}

export function toPhraseWords(text: string): string[] {
  return getTrimmedSeedPhraseWords(parseSeedPhrase(text).split(SPACE_CHAR));
}

export function getWordsStartingWith(start: string): string[] {
  return wordlist.filter((word) => word.startsWith(start));
}

/** Suggests recovery words for a typed text: those that share the longest beginning with it. */
export function suggestSeedWords(typed: string): string[] {
  for (let length = typed.length; length > 0; length--) {
    const words = getWordsStartingWith(typed.slice(0, length));
    if (words.length > 0) return words.slice(0, MAX_SUGGESTIONS);
  }
  return [];
}
