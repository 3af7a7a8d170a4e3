/*
 * Tests the word count check, the reading of pasted phrases and the conversion between a phrase
 * and its bytes, all through the module's index.
 */
import { TEST_MNEMONIC } from '@nembra/test-kit';
import { expect, it } from 'vitest';
import {
  failedSeedPhraseRequirements,
  isValidMnemonic,
  mnemonicPhraseToBytes,
  parseSeedPhrase,
  uint8ArrayToMnemonic,
} from './index';

const words = (count: number) => Array(count).fill('test').join(' ');

// The count splits at each single whitespace character, so the double space adds an empty word: 6
// + 1 + 6 = 13, which fails.
it.each([
  { phrase: '', fails: true },
  { phrase: words(12), fails: false },
  { phrase: `${words(6)}  ${words(6)}`, fails: true },
  { phrase: words(13), fails: true },
  { phrase: words(24), fails: false },
  { phrase: words(27), fails: true },
])('a phrase of $phrase.length characters has a wrong number of words: $fails', ({ phrase, fails }) => {
  expect(failedSeedPhraseRequirements(phrase)).toBe(fails);
});

const numbered = (write: (word: string, number: number) => string) =>
  TEST_MNEMONIC.split(' ')
    .map((word, index) => write(word, index + 1))
    .join('');

// Numbering, punctuation and brackets are dropped and capitals lowered, but a digit inside a word
// stays, as in app1e.
it.each([
  { text: `  ${TEST_MNEMONIC.toUpperCase().replaceAll(' ', ',\n ')} `, phrase: TEST_MNEMONIC },
  { text: numbered((word, number) => `${number}. ${word} `), phrase: TEST_MNEMONIC },
  { text: numbered((word, number) => `${number}\n${word}\n`), phrase: TEST_MNEMONIC },
  { text: numbered((word, number) => `${number})${word};`), phrase: TEST_MNEMONIC },
  { text: JSON.stringify(TEST_MNEMONIC.split(' ')), phrase: TEST_MNEMONIC },
  { text: '1. app1e 2. zoó', phrase: 'app1e zoó' },
  { text: '12 34', phrase: '' },
  { text: undefined, phrase: '' },
])('reads the words of $text', ({ text, phrase }) => {
  expect(parseSeedPhrase(text)).toBe(phrase);
});

it('encodes a phrase as word indexes, low byte first, and decodes it', () => {
  const phrase = `zoo ability ${words(10)}`;
  const bytes = mnemonicPhraseToBytes(phrase);
  // In the 2048-word list zoo has index 2047, or 0x07ff, and ability has index 1. Each word takes
  // two bytes, so twelve words take 24.
  expect([...bytes.slice(0, 4)]).toEqual([0xff, 0x07, 1, 0]);
  expect(bytes).toHaveLength(24);
  expect(uint8ArrayToMnemonic(bytes)).toBe(phrase);
  expect(() => mnemonicPhraseToBytes('zoo vornel')).toThrow('not a valid');
  // The second phrase can be encoded because its words are known, yet it is not valid, as its
  // checksum does not match.
  expect([isValidMnemonic(TEST_MNEMONIC), isValidMnemonic(phrase)]).toEqual([true, false]);
});
