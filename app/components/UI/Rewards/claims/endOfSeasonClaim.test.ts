/*
 * Checks how claim data is built from typed text, and when an email address is accepted for
 * required, optional and unrequested fields.
 */
import { expect, it } from 'vitest';
import { getClaimDetails, isEmailUsable } from './endOfSeasonClaim';

/**
 * The padded email shows the trimming, and the blank handle must leave no `telegramHandle` key in
 * the result.
 */
const typed = { email: ' ada@example.com ', telegram: ' ', recipientAddress: undefined };

it('trims the typed text, and requests no tokens without an address', () => {
  expect(getClaimDetails('METAL_CARD', typed)).toEqual({ data: { email: 'ada@example.com' } });
  expect(getClaimDetails('METAL_CARD', { ...typed, telegram: '@ada' })).toEqual({
    data: { email: 'ada@example.com', telegramHandle: '@ada' },
  });
  expect(getClaimDetails('TIVRA_TOKENS', typed)).toBeUndefined();
});

it.each([
  ['', 'required', false],
  ['ada@example', 'required', false],
  ['', 'optional', true],
  ['ada@', 'optional', false],
  ['', undefined, true],
] as const)('"%s" where an address is %s: %s', (email, showEmail, isUsable) => {
  // An empty text passes unless it is required, but a malformed one fails even where the field is
  // optional.
  expect(isEmailUsable(email, showEmail)).toBe(isUsable);
});
