/*
 * Checks how an install gets its id and how the wait for the Engine ends. The id cases run against
 * the key-value storage, and the wait cases run on a stopped clock that is advanced by hand. Both
 * touch state shared between tests, so it is reset after each one.
 */
import { stopClock } from '@nembra/test-kit';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import type { RunningEngine } from '~/core/Engine/types';
import { AppLogger } from '~/util/logger';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';
import { getAnalyticsId, whenEngineReady } from './index';

const V4 = '0f0e1d2c-3b4a-4978-8695-a4b3c2d1e0f1';
const OTHER_V4 = '11111111-2222-4333-9444-555555555555';
/**
 * Differs from `V4` only in the version digit, so it shows that a persisted id of another UUID
 * version is replaced.
 */
const V1 = '0f0e1d2c-3b4a-1978-8695-a4b3c2d1e0f1';
const clock = stopClock();

afterEach(async () => {
  vi.restoreAllMocks();
  EngineHolder.hold(undefined);
  await KeyValueStorage.removeItem(StorageKeyNames.ANALYTICS_ID);
});

describe('getAnalyticsId', () => {
  it.each([
    { stored: V4, persisted: OTHER_V4, expected: V4 },
    { stored: undefined, persisted: OTHER_V4, expected: OTHER_V4 },
    { stored: undefined, persisted: V1, expected: expect.not.stringMatching(V1) },
    { stored: undefined, persisted: undefined, expected: expect.stringMatching(/^.{14}4/) },
  ])('with $stored stored and $persisted persisted', async ({ stored, persisted, expected }) => {
    vi.spyOn(AppLogger, 'log').mockReturnValue();
    if (stored) await KeyValueStorage.setItem(StorageKeyNames.ANALYTICS_ID, stored);
    const id = await getAnalyticsId(persisted);
    expect(id).toEqual(expected);
    // The second call offers `V4` as the persisted id. Getting the first id back shows that it was
    // stored, even when it was newly made.
    expect(await getAnalyticsId(V4)).toBe(id);
  });

  it('keeps the id in memory when the disk is full', async () => {
    vi.spyOn(AppLogger, 'error').mockReturnValue();
    vi.spyOn(KeyValueStorage, 'setItem').mockRejectedValue(new Error('out of space'));
    expect(await getAnalyticsId()).toHaveLength(36);
  });
});

describe('whenEngineReady', () => {
  // The Engine is looked for at 0, 1, 3, 7, 15 and 31 s. One built at 3.5 s is therefore noticed
  // at 7 s, and one built at 40 s comes too late.
  it.each([
    { builtAfter: 3_500, settledAt: 7_000, outcome: 'ready' },
    { builtAfter: 40_000, settledAt: 31_000, outcome: 'Engine did not become ready after 5 retries' },
  ])('is $outcome after $settledAt ms', async ({ builtAfter, settledAt, outcome }) => {
    const settled = vi.fn();
    whenEngineReady().then(
      () => settled('ready'),
      ({ message }: Error) => settled(message),
    );
    setTimeout(() => EngineHolder.hold({} as RunningEngine), builtAfter);
    await clock.advance(settledAt - 1);
    expect(settled).not.toHaveBeenCalled();
    await clock.advance(1);
    expect(settled).toHaveBeenCalledExactlyOnceWith(outcome);
  });
});
