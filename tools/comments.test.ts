/*
 * Holds `findRiddles` to both sides of its rules: openings it must report, and similar ones that
 * form honest sentences.
 */
import { expect, it } from 'vitest';
import { findRiddles } from './comments';

it.each([
  '// Of whoever tries payments out.',
  '/** As it is shown. */',
  '// As far as the\n// page of the provider.',
  '/** The same for typed data. */',
  '{/* Those that wait, the newest first. */}',
  "/**\n * Before that, the answer\n * is nobody's word.\n */",
])('finds the riddle %s', (comment) => {
  // The comment starts on the second line, and the array must match in length, so exactly one
  // riddle may be found.
  expect(findRiddles(`const a = 1;\n${comment}\nconst b = 2;\n`)).toMatchObject([{ line: 2 }]);
});

it.each([
  '// Of these only the first counts.',
  '// Of two quotes, the cheaper one wins.',
  '// As long as the sheet is open, no other request is shown.',
  '// The same form is sent once.',
  '// Those three fields are stored.',
  "const text = 'Of the same kind.';",
])('leaves alone: %s', (line) => {
  // The last case is a string and not a comment, so its riddling words must not count.
  expect(findRiddles(`${line}\nconst b = 2;\n`)).toEqual([]);
});
