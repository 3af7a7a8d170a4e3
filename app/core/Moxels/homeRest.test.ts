import { afterEach, expect, it, vi } from 'vitest';
import { setCompletedOnboarding } from '~/actions/onboarding';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { createStore } from '~/store/createStore';
import { ensureMoxelsMayStart, homeRest } from './homeRest';

afterEach(() => {
  homeRest.release();
  EngineHolder.hold(undefined);
  vi.useRealTimers();
});

it('keeps only the first request waiting when no home screen is ever drawn', async () => {
  vi.useFakeTimers();
  ReduxService.store = createStore();
  ReduxService.store.dispatch(setCompletedOnboarding(true));
  EngineHolder.hold({ context: { KeyringController: { isUnlocked: () => true } } } as never);
  homeRest.hold();
  const heard: string[] = [];
  const first = ensureMoxelsMayStart().then(() => heard.push('first'));
  await vi.advanceTimersByTimeAsync(19_000);
  expect(heard).toEqual([]);
  await vi.advanceTimersByTimeAsync(1_000);
  await first;
  await ensureMoxelsMayStart().then(() => heard.push('second'));
  expect(heard).toEqual(['first', 'second']);
});
