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

it('normalises a typed phrase', () => {
  expect(parseSeedPhrase(`  ${TEST_MNEMONIC.toUpperCase().replaceAll(' ', ',\n ')} `)).toBe(TEST_MNEMONIC);
  expect([parseSeedPhrase(undefined), parseSeedPhrase('12 34')]).toEqual(['', '']);
});

it('encodes a phrase as word indexes, low byte first, and decodes it', () => {
  const phrase = `zoo ability ${words(10)}`;
  const bytes = mnemonicPhraseToBytes(phrase);
  expect([...bytes.slice(0, 4)]).toEqual([0xff, 0x07, 1, 0]);
  expect(bytes).toHaveLength(24);
  expect(uint8ArrayToMnemonic(bytes)).toBe(phrase);
  expect(() => mnemonicPhraseToBytes('zoo vornel')).toThrow('not a valid');
  expect([isValidMnemonic(TEST_MNEMONIC), isValidMnemonic(phrase)]).toEqual([true, false]);
});
