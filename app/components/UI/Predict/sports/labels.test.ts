import { expect, it } from 'vitest';
import { getBetQuestion } from './labels';

const title = 'Arsenal vs. Chelsea';

it.each([
  { type: 'moneyline', name: 'Arsenal', question: 'Will Arsenal win?', shown: `${title} · Arsenal` },
  { type: 'totals', name: 'O/U 1.5', question: `${title}: O/U 1.5`, shown: `${title}: O/U 1.5` },
  // The venue leaves the game out of this question.
  {
    type: 'spreads',
    name: 'Spread -1.5',
    question: 'Spread: Arsenal (-1.5)',
    shown: `${title} · Spread: Arsenal (-1.5)`,
  },
])('names the game once in a bet of type $type', ({ type, name, question, shown }) => {
  const outcome = { sportsMarketType: type, groupItemTitle: name, title: question };
  expect(getBetQuestion({ game: {}, title } as never, outcome as never)).toBe(shown);
});
