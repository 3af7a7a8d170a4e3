/*
 * Checks shortening at the limit and the two ways to drop the end.
 */
import { expect, it } from 'vitest';
import { type ShortenOptions, shortenString } from './shortenString';

const ends = { truncatedCharLimit: 10, truncatedStartChars: 4, truncatedEndChars: 4 };

// Ten characters already reach the limit of ten. The emoji counts as one character, although its
// string length is two.
it.each<[string, ShortenOptions, string]>([
  ['abcdefghi', ends, 'abcdefghi'],
  ['abcdefghijklmn', ends, 'abcd...klmn'],
  ['abcdefghij', { ...ends, skipCharacterInEnd: true }, 'abcd...'],
  ['abcdefghij', { ...ends, truncatedEndChars: 0 }, 'abcd...'],
  ['abc🙂efghij', ends, 'abc🙂...ghij'],
])('%s with %j is %s', (text, options, short) => {
  expect(shortenString(text, options)).toBe(short);
});
