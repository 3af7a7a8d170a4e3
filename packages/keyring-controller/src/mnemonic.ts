import { entropyToMnemonic, validateMnemonic } from '@scure/bip39';
import { wordlist } from '@scure/bip39/wordlists/english';
import { KeyringControllerError } from './errors';
import type { MnemonicBytes } from './types';

const ENTROPY_BYTES = 16;

/** Converts a phrase into word indices. Throws for a word that is not in the English list. */
export function mnemonicPhraseToBytes(phrase: string): MnemonicBytes {
  const numbers = phrase.split(' ').map((word) => wordlist.indexOf(word));
  if (numbers.includes(-1)) throw invalidPhrase();
  return Uint8Array.from(numbers.flatMap((number) => [number & 0xff, number >> 8]));
}

/** Converts the word indices back into the phrase. */
export function uint8ArrayToMnemonic(mnemonic: MnemonicBytes, words: readonly string[] = wordlist): string {
  const numbers = Array.from(
    { length: mnemonic.length / 2 },
    (_, word) => Number(mnemonic[word * 2]) + Number(mnemonic[word * 2 + 1]) * 256,
  );
  if (mnemonic.length % 2 !== 0 || numbers.some((number) => words[number] === undefined)) throw invalidPhrase();
  return numbers.map((number) => words[number]).join(' ');
}

/** Whether the phrase has known English words and a correct checksum. */
export function isValidMnemonic(phrase: string): boolean {
  return validateMnemonic(phrase, wordlist);
}

/** Creates a phrase of twelve words. */
export function createMnemonic(randomBytes: (length: number) => Uint8Array): MnemonicBytes {
  const entropy = randomBytes(ENTROPY_BYTES);
  const mnemonic = mnemonicPhraseToBytes(entropyToMnemonic(entropy, wordlist));
  entropy.fill(0);
  return mnemonic;
}

export function invalidPhrase(): KeyringControllerError {
  return new KeyringControllerError('This is not a valid Secret Recovery Phrase', 'invalid-phrase');
}
