import { expect, it } from 'vitest';
import { splitText } from './splitText';

it.each([
  { text: '', lengths: [0] },
  { text: 'Welcome to Harbor\nNonce: 7', lengths: [26] },
  { text: `${'word '.repeat(300)}end`, lengths: [999, 504] },
  { text: 'x'.repeat(2500), lengths: [1000, 1000, 500] },
])('splits a text of $text.length characters into pieces of $lengths', ({ text, lengths }) => {
  const pieces = splitText(text);
  expect(pieces.map(({ length }) => length)).toEqual(lengths);
  expect(pieces.join('')).toBe(text);
});
