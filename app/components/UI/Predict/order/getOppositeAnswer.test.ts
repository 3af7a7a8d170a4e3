import { expect, it } from 'vitest';
import { getOppositeAnswer } from './getOppositeAnswer';

it.each([
  { titles: ['Yes', 'No'], opposite: 'No' },
  { titles: ['Arsenal', 'No'], opposite: undefined },
  { titles: ['Chiefs', 'Bills'], opposite: undefined },
])('names the answer with which a bet on the first of $titles is lost: $opposite', ({ titles, opposite }) => {
  const tokens = titles.map((title, index) => ({ id: String(index), title, price: 0.5 }));
  expect(getOppositeAnswer({ tokens }, tokens[0]!)).toBe(opposite);
});
