/*
 * Checks which characters are reported as look-alikes or invisible, and how they are explained.
 */
import { expect, it } from 'vitest';
import { collectConfusables, getConfusablesExplanations } from './index';

it.each([
  ['maya.eth', []],
  ['m\u0430y\u0430.eth', ['\u0430', '\u0430']],
  ['a\u200bb\ufeff', ['\u200b', '\ufeff']],
  ['\u{1d5ba}\uff42é', ['\u{1d5ba}', '\uff42']],
  ['aIice0', ['I', '0']],
])('finds in %s', (text, found) => {
  expect(collectConfusables(text)).toEqual(found);
});

it('gives each explanation once', () => {
  expect(getConfusablesExplanations(['\u200b', '\u0430', '\u200d', '\u0430', '\uff42'])).toEqual([
    'it holds an invisible character',
    "'\u0430' looks like 'a'",
    "'\uff42' looks like 'b'",
  ]);
});
