/*
 * Pins down how EVM addresses are validated, brought into checksum form, compared and shortened,
 * and which chain claims a given address. The first table runs the lenient and the strict check on
 * the same text, and the last one runs the checks of three other chains side by side.
 */
import { expect, it } from 'vitest';
import {
  areAddressesEqual,
  isBtcMainnetAddress,
  isEthAddress,
  isStellarAddress,
  isTronAddress,
  isValidHexAddress,
  renderShortAddress,
  safeToChecksumAddress,
  toChecksumAddress,
  toFormattedAddress,
} from './index';

const CHECKSUMMED = '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed';
/**
 * Differs from `CHECKSUMMED` only in the case of the last letter, so its format is right and only
 * the checksum fails.
 */
const WRONG_CHECKSUM = '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAeD';
const LOWER = CHECKSUMMED.toLowerCase();

// Digits in a single case carry no checksum, so all-capital digits pass the strict check.
// `LOWER.toUpperCase()` fails because it also turns the prefix into "0X". The row with a line
// break guards the end anchor of the pattern.
it.each([
  { text: CHECKSUMMED, isValid: true, isStrictlyValid: true },
  { text: LOWER, isValid: true, isStrictlyValid: true },
  { text: `0x${LOWER.slice(2).toUpperCase()}`, isValid: true, isStrictlyValid: true },
  { text: WRONG_CHECKSUM, isValid: true, isStrictlyValid: false },
  { text: LOWER.slice(2), isValid: false, isStrictlyValid: false },
  { text: LOWER.toUpperCase(), isValid: false, isStrictlyValid: false },
  { text: `${LOWER}0`, isValid: false, isStrictlyValid: false },
  { text: `${LOWER}\n`, isValid: false, isStrictlyValid: false },
  { text: undefined, isValid: false, isStrictlyValid: false },
])('$text: valid $isValid, with its checksum $isStrictlyValid', ({ text, isValid, isStrictlyValid }) => {
  expect(isValidHexAddress(text)).toBe(isValid);
  expect(isEthAddress(text)).toBe(isStrictlyValid);
});

it('brings addresses into one form', () => {
  expect(toChecksumAddress(LOWER)).toBe(CHECKSUMMED);
  // The digits are lower-cased before hashing, so a wrong checksum is replaced and not reported.
  expect(toFormattedAddress(WRONG_CHECKSUM)).toBe(CHECKSUMMED);
  expect(toFormattedAddress('bc1qxyz')).toBe('bc1qxyz');
  expect(safeToChecksumAddress('0x12')).toBeUndefined();
  expect(() => toChecksumAddress('0x12')).toThrow('Invalid address');
  expect(isValidHexAddress(LOWER.slice(2), { allowNonPrefixed: true })).toBe(true);
  expect(areAddressesEqual(LOWER, CHECKSUMMED)).toBe(true);
  // Without the guard for missing addresses, two empty strings would count as the same account.
  expect(areAddressesEqual('', '')).toBe(false);
  // The prefix is not counted in `chars`: the head is 4 + 2 = 6 characters and the tail 4. The
  // Tron address below has no prefix, so its head is just 4.
  expect(renderShortAddress(LOWER)).toBe('0x5aAe…eAed');
  expect(renderShortAddress(LOWER, 5)).toBe('0x5aAeb…BeAed');
  expect(renderShortAddress('TJRabPrwbZy45sbavfcjinPJC18kjpRTv8', 4)).toBe('TJRa…RTv8');
});

// Addresses from the specifications of each chain.
it.each([
  ['1BvBMSEYstWetqTFn5Au4m4GFg7xJaNVN2', 'bitcoin'],
  ['3J98t1WpEZ73CNmQviecrnyiWrnqRhWNLy', 'bitcoin'],
  ['bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t4', 'bitcoin'],
  ['BC1QW508D6QEJXTDG4Y5R3ZARVARY0C5XW7KV8F3T4', 'bitcoin'],
  ['bc1p0xlxvlhemja6c4dqv22uapctqupfhlxm9h8z3k2e72q4k9hcz7vqzk5jj0', 'bitcoin'],
  ['TJRabPrwbZy45sbavfcjinPJC18kjpRTv8', 'tron'],
  ['GAAZI4TCR3TY5OJHCTJC2A4QSY6CJWJH5IAJTGKIN2ER7LBNVKOCCWN7', 'stellar'],
  // One letter changed, a taproot address with the older checksum, and a test network.
  ['1BvBMSEYstWetqTFn5Au4m4GFg7xJaNVN3', undefined],
  ['bc1p0xlxvlhemja6c4dqv22uapctqupfhlxm9h8z3k2e72q4k9hcz7vqh2y7hd', undefined],
  ['tb1qw508d6qejxtdg4y5r3zarvary0c5xw7kxpjzsx', undefined],
  ['TJRabPrwbZy45sbavfcjinPJC18kjpRTv9', undefined],
  ['GAAZI4TCR3TY5OJHCTJC2A4QSY6CJWJH5IAJTGKIN2ER7LBNVKOCCWN8', undefined],
  ['', undefined],
])('%s is an address of %s', (text, chain) => {
  // Every check runs on every text, so a row also fails when a second chain claims the address. An
  // undefined chain expects no match at all.
  const matches = { bitcoin: isBtcMainnetAddress(text), tron: isTronAddress(text), stellar: isStellarAddress(text) };
  expect(Object.entries(matches).filter(([, matched]) => matched)).toEqual(chain ? [[chain, true]] : []);
});
