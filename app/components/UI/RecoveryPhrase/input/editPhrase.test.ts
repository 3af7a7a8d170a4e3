import { expect, it } from 'vitest';
import { changeWord, removeEmptyWord } from './editPhrase';

const many = (count: number) => Array.from({ length: count }, () => 'zoo');

it.each([
  { what: 'a letter', words: ['ab'], index: 0, text: 'Abl', after: { words: ['abl'], focus: 0 } },
  { what: 'a space', words: ['able'], index: 0, text: 'able ', after: { words: ['able', ''], focus: 1 } },
  { what: 'a space alone', words: ['able', ''], index: 1, text: ' ', after: { words: ['able', ''], focus: 1 } },
  {
    what: 'a mended word',
    words: ['abl', 'zoo'],
    index: 0,
    text: 'able ',
    after: { words: ['able', 'zoo'], focus: 1 },
  },
  { what: 'a space before', words: ['a', 'zoo'], index: 1, text: ' zoo', after: { words: ['a', '', 'zoo'], focus: 1 } },
  { what: 'a whole phrase', words: ['a', 'b'], index: 0, text: many(12).join('\r\n'), after: { words: many(12) } },
  {
    what: 'a phrase with a line end behind it',
    words: [''],
    index: 0,
    text: ` ${many(12).join('  \t').toUpperCase()}\n`,
    after: { words: [...many(12), ''], focus: 12 },
  },
  {
    what: 'the second half',
    words: [...many(12), ''],
    index: 12,
    text: many(12).join(' '),
    after: { words: many(24), focus: 23 },
  },
  { what: 'the last field', words: many(24), index: 23, text: 'zoo ', after: { words: many(24), focus: 23 } },
  {
    what: 'a numbered phrase',
    words: [''],
    index: 0,
    text: many(12)
      .map((word, index) => `${index + 1}. ${word}`)
      .join(', '),
    after: { words: many(12) },
  },
  { what: 'a digit in front of a word', words: [''], index: 0, text: '1', after: { words: [''], focus: 0 } },
  { what: 'a word too many', words: [''], index: 0, text: many(25).join(' '), after: { words: many(25), focus: 24 } },
])('handles $what', ({ words, index, text, after }) => {
  expect(changeWord(words, index, text)).toEqual(after);
});

it('removes an empty field, but not a filled one or the only one', () => {
  expect(removeEmptyWord(['able', ''], 1)).toEqual({ words: ['able'], focus: 0 });
  expect(removeEmptyWord(['able', 'z'], 1)).toBeUndefined();
  expect(removeEmptyWord([''], 0)).toBeUndefined();
});
