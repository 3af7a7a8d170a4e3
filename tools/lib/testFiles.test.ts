/*
 * Checks that `matchTests` ignores case, so `send` finds both `screens/Send` and `send.flow.ts`,
 * while `tokn` is reported as idle.
 */
import { expect, it } from 'vitest';
import { matchTests } from './testFiles';

it('finds the tests and flows of an area, and reports a mistyped word even beside a good one', () => {
  const send = ['app/screens/Send/amount.test.ts', 'e2e/flows/send.flow.ts'];
  expect(matchTests({ words: ['send', 'tokn'], files: [...send, 'e2e/flows/token.flow.ts'] })).toEqual({
    matched: send,
    idleWords: ['tokn'],
  });
});
