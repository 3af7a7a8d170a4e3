/*
 * Tests the pure functions behind the check of the written copy. The first three tests use a fixed
 * check, so the expected gaps are known, and the last one draws random checks.
 */
import { expect, it } from 'vitest';
import { createWordCheck, getPlacedWord, isSolved, pressCell, pressChoice, type WordCheck } from './wordCheck';

const words = 'letter advice cage absurd amount doctor acoustic avoid letter advice cage above'.split(' ');
/**
 * "cage" is missing at both 2 and 10, so choices 1 and 2 are interchangeable.
 */
const fresh: WordCheck = { words, gaps: [2, 5, 10], choices: ['doctor', 'cage', 'cage'], placed: {} };
const choose = (check: WordCheck, ...choices: number[]) => choices.reduce(pressChoice, check);
const gapsOf = (check: WordCheck) => check.gaps.map((gap) => getPlacedWord(check, gap));

it('fills the gaps in order, and accepts a repeated word from either choice', () => {
  expect(choose(fresh, 2, 0, 1)).toMatchObject({ selected: 10 });
  const orders = [
    [2, 0, 1],
    [1, 0, 2],
    [0, 1, 2],
    [1, 0],
  ];
  // The third order puts "doctor" at 2, and the fourth leaves 10 empty.
  expect(orders.map((order) => isSolved(choose(fresh, ...order)))).toEqual([true, true, false, false]);
});

it('fills the selected gap first, and continues from the top', () => {
  const check = choose(pressCell(fresh, 10), 1);
  // No gap follows 10, so the selection wraps round to 2.
  expect([gapsOf(check), check.selected]).toEqual([[undefined, undefined, 'cage'], 2]);
});

it('removes a word when its choice or its cell is pressed, and ignores other cells', () => {
  const filled = choose(fresh, 1, 0, 2);
  for (const check of [choose(filled, 2), pressCell(filled, 10)]) {
    expect([gapsOf(check), check.selected]).toEqual([['cage', 'doctor', undefined], 10]);
  }
  expect(pressCell(filled, 3)).toBe(filled);
});

it('can always be solved, but never by pressing the choices from left to right', () => {
  // A single draw could pass by luck, hence the many rounds.
  for (let round = 0; round < 200; round++) {
    const check = createWordCheck(words);
    expect([...check.choices].sort()).toEqual(check.gaps.map((gap) => words[gap]).sort());
    expect(isSolved(choose(check, 0, 1, 2))).toBe(false);
  }
});
