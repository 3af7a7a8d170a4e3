import { SRP_LENGTHS } from './phraseWords';

export {
  isValidMnemonic,
  mnemonicPhraseToBytes,
  uint8ArrayToMnemonic,
} from '@nembra/keyring-controller';
export {
  checkValidSeedWord,
  formatSeedPhraseToSingleLine,
  getTrimmedSeedPhraseLength,
  getTrimmedSeedPhraseWords,
  getWordsStartingWith,
  isFirstInput,
  isSRPLengthValid,
  MAX_SRP_LENGTH,
  SPACE_CHAR,
  SRP_LENGTHS,
  suggestSeedWords,
  toPhraseText,
  toPhraseWords,
} from './phraseWords';

const RECOVERY_PHRASE_WORD = /[a-z]+/g;

/** Whether a phrase has a wrong number of words for a recovery phrase. */
export function failedSeedPhraseRequirements(phrase: string): boolean {
  return !SRP_LENGTHS.includes(phrase.split(/\s/).length);
}

/** Normalises a typed phrase to lower-case words with single spaces between them. */
export function parseSeedPhrase(text: string | undefined): string {
  return (text?.trim().toLowerCase().match(RECOVERY_PHRASE_WORD) ?? []).join(' ');
}
