import { expect, it, vi } from 'vitest';
import { canClaim } from './getBets';

// Mocked, because it imports components that Node cannot load.
vi.mock('../entry/moneyFlows', () => ({ MONEY_FLOWS: { claim: async () => undefined } }));

it.each([
  { kind: 'winnings', currentValue: 12, isOffered: true },
  // What a sale has left over would hide the buttons for bets on the market's other outcomes.
  { kind: 'winnings of less than a cent', currentValue: 0.008, isOffered: false },
  { kind: 'a lost position', currentValue: 0, isOffered: false },
])("replaces a market's other buttons with a claim for $kind: $isOffered", ({ currentValue, isOffered }) => {
  expect(canClaim({ positions: [{ claimable: true, currentValue }] as never })).toBe(isOffered);
});
