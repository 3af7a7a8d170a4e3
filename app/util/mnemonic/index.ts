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
  parseSeedPhrase,
  SPACE_CHAR,
  SRP_LENGTHS,
  suggestSeedWords,
  toPhraseText,
  toPhraseWords,
} from './phraseWords';

/** Whether a phrase has a wrong number of words for a recovery phrase. */
export function failedSeedPhraseRequirements(phrase: string): boolean {
  return !SRP_LENGTHS.includes(phrase.split(/\s/).length);
}
