/*
 * Pins down the wording and figures that stakingWords derives from a programme, a staking state
 * and a record. Table rows cover status labels, notices and compounding dates, and one test covers
 * the amounts of open and closed records.
 */
import type { VornStakingRecord } from '@nembra/vorn-protocol';
import { expect, it } from 'vitest';
import { getCompoundTimes, getProgramStatusLabel, getRecordFigures, getStakingNotice } from './stakingWords';

it.each([
  ['ACTIVE', true, 'Paused'],
  ['ACTIVE', false, 'Active'],
  ['ENDED', undefined, 'Ended'],
  ['RESTING', undefined, 'Not known'],
  [undefined, undefined, 'Not known'],
])('labels a programme that is %s (paused: %s) as "%s"', (status, isPaused, label) => {
  expect(getProgramStatusLabel(status, isPaused)).toBe(label);
});

const pending = (stage: 'stake' | 'exit') => ({ pendingTransaction: { id: '1', stage } });

// The first two rows fix the precedence: an error hides a pending transaction, and a pending
// transaction hides an earlier success. A pending 'stake' has no notice of its own, so the result
// is empty.
it.each([
  [{ automationError: new Error(), ...pending('exit'), automationCompleted: 'exit' as const }, /didn't work/],
  [{ ...pending('exit'), automationCompleted: 'compound' as const }, /on its way/],
  [pending('stake'), /^$/],
  [{ automationCompleted: 'claim-reward' as const }, /reward has arrived/],
])('describes %o as %s', (state, words) => {
  expect(getStakingNotice(state)).toMatch(words);
});

it('uses the live figures only for an open record', () => {
  const record = {
    status: 'ACTIVE',
    currentStakedRaw: '5',
    pendingRewardRaw: '1',
    totalWithdrawnRaw: '7',
    rewardClaimedRaw: '3',
  } as VornStakingRecord;
  // Differs from every amount in the record, so each expectation shows which source was used.
  const live = { stakedRaw: 6n, rewardRaw: 2n };
  expect(getRecordFigures(record, live)).toMatchObject({ amountRaw: 6n, rewardRaw: 2n });
  expect(getRecordFigures(record, undefined)).toMatchObject({ amountRaw: '5', rewardRaw: '1' });
  expect(getRecordFigures({ ...record, status: 'EXITED' }, live)).toMatchObject({ amountRaw: '7', rewardRaw: '3' });
});

// Seconds become milliseconds: 1000 gives 1_000_000, and 1000 + 60 gives 1_060_000. An interval of
// 2^255 seconds lies beyond any valid date, so no dates are given at all.
it.each([
  [
    { isAutomatic: true, compoundedAt: 1000, interval: 60 },
    { lastMs: 1_000_000, nextMs: 1_060_000 },
  ],
  [{ isAutomatic: true, compoundedAt: 1000, interval: Number(2n ** 255n) }, undefined],
  [{ isAutomatic: false, compoundedAt: 1000, interval: 60 }, undefined],
])('gives dates only for automatic compounding with a valid interval: %o', (held, times) => {
  expect(getCompoundTimes(held as Parameters<typeof getCompoundTimes>[0])).toEqual(times);
});
