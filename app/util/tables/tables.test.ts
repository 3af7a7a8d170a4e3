import { afterEach, expect, it, vi } from 'vitest';
import { gatherTables, type Hubs, OWN, openTable } from './index';

const step = (name: string) => () => () => name;
const table = openTable('reset', 'steps', { first: step('own first'), second: step('own second') });
const gather = (steps: Hubs['reset']['steps']) => gatherTables({ reset: () => ({ steps }) });

afterEach(() => gatherTables({}));

it.each<{ frame: Hubs['reset']['steps']; order: string[] }>([
  { frame: {}, order: ['own first', 'own second'] },
  { frame: { first: OWN, card: step('card'), second: OWN }, order: ['own first', 'card', 'own second'] },
  // An entry of the host screen is kept even if a merge lost its mark.
  { frame: { card: step('card'), first: OWN }, order: ['own second', 'card', 'own first'] },
  { frame: { second: step('card') }, order: ['own first', 'card'] },
])('reads $order', ({ frame, order }) => {
  gather(frame);
  expect(table.lines().map(([, run]) => run())).toEqual(order);
});

it('loads only the entry that is asked for, and once', () => {
  const [card, perps] = [vi.fn(step('card')), vi.fn(step('perps'))];
  gather({ card, perps });
  expect(table.names()).toHaveLength(4);
  expect(table.find('card')).toBe(table.find('card'));
  expect(table.find('constructor')).toBeUndefined();
  expect([card.mock.calls.length, perps.mock.calls.length]).toEqual([1, 0]);
});

it('throws for a marked entry that the host screen does not supply', () => {
  gather({ third: OWN });
  expect(() => table.lines()).toThrow('reset.steps has no line "third"');
});
