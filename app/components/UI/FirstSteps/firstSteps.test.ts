/*
 * Drives StepKeeper with a fake clock and hand-made facts about the home, and checks when it calls
 * advance and when it reports the step as held. The keeper tests start from keep(), which feeds in
 * one focused home without funds before anything changes. The last two tests leave the keeper
 * aside: one checks the pure step helpers, the other loads the token constants under a stubbed
 * environment.
 */
import { ZERO_ADDRESS } from '@nembra/primitives';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { type HomeFacts, StepKeeper } from './StepKeeper';
import {
  WALLET_HOME_ONBOARDING_FUND_RETURN_BALANCE_GRACE_MS as GRACE_MS,
  WALLET_HOME_ONBOARDING_POST_NAV_RESUME_HOLD_MS as HOLD_MS,
  walletHomeOnboardingProgressRatioForStep,
  walletHomeOnboardingShouldHoldRenderForDroppedStep,
  walletHomeOnboardingVisibleSteps,
} from './steps';

beforeEach(() => vi.useFakeTimers());
// The real clock and environment come back after each test, so neither fake timers nor a stubbed
// variable reaches the next one.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

const HOME: HomeFacts = { isFocused: true, hasFunds: false, isWaitingForBalance: false, stepIndex: 0 };
const AWAY = { ...HOME, isFocused: false };

function keep({ isInFront = true } = {}) {
  const advance = vi.fn();
  let isHeld = false;
  const keeper = new StepKeeper({
    advance,
    isInFront: () => isInFront,
    setHeld: (next) => {
      isHeld = next;
    },
  });
  // The first facts have no funds, so a later update with hasFunds is an arrival and not the
  // starting state.
  keeper.update(HOME);
  return { keeper, advance, isHeld: () => isHeld };
}

it('advances when funds arrive, however often the home renders meanwhile', () => {
  const { keeper, advance, isHeld } = keep();
  // Funds reported while the balance is still loading must not hold the step yet.
  keeper.update({ ...HOME, hasFunds: true, isWaitingForBalance: true });
  expect(isHeld()).toBe(false);
  for (let step = 0; step < 3; step++) {
    keeper.update({ ...HOME, hasFunds: true });
    expect(isHeld()).toBe(true);
    // Three renders 300 ms apart add up to exactly HOLD_MS (900), so the single advance shows that
    // a repeated update does not restart the hold.
    vi.advanceTimersByTime(HOLD_MS / 3);
  }
  expect([advance.mock.calls.length, isHeld()]).toEqual([1, false]);
});

it('advances after the user returns, and only while the home is in front', () => {
  const { keeper, advance } = keep();
  const home = { ...HOME, stepIndex: 1 };
  keeper.defer({ isFundFlow: false });
  vi.advanceTimersByTime(60_000);
  keeper.update({ ...home, isFocused: false });
  keeper.update(home);
  // The user leaves again at 899 of 900 ms. The minute away must not finish the hold, and the next
  // return needs a full HOLD_MS again.
  vi.advanceTimersByTime(HOLD_MS - 1);
  keeper.update({ ...home, isFocused: false });
  vi.advanceTimersByTime(60_000);
  expect(advance).not.toHaveBeenCalled();
  keeper.update(home);
  vi.advanceTimersByTime(HOLD_MS);
  expect(advance).toHaveBeenCalledOnce();
});

it('stays on the first step when nothing was bought, and advances when the funds arrive in time', () => {
  const { keeper, advance, isHeld } = keep();
  // One keeper goes through both rounds, so the second also shows that a fruitless purchase leaves
  // it ready for another try. The balance is reported at 7,999 ms, 1 ms before the grace of 8,000
  // ends.
  for (const comes of [false, true]) {
    keeper.defer({ isFundFlow: true });
    keeper.update(AWAY);
    keeper.update(HOME);
    vi.advanceTimersByTime(GRACE_MS - 1);
    keeper.update({ ...HOME, hasFunds: comes });
    vi.advanceTimersByTime(HOLD_MS);
    expect([advance.mock.calls.length, isHeld()]).toEqual([comes ? 1 : 0, false]);
  }
});

it.each([
  { isDone: true, advances: 1 },
  { isDone: false, advances: 0 },
])('releases the step after a system dialog that left the home in front: done $isDone', ({ isDone, advances }) => {
  const { keeper, advance, isHeld } = keep();
  keeper.update({ ...HOME, stepIndex: 2 });
  keeper.defer({ isFundFlow: false });
  expect(isHeld()).toBe(true);
  keeper.settle({ isDone });
  vi.advanceTimersByTime(5_000);
  expect([advance.mock.calls.length, isHeld()]).toEqual([advances, false]);
});

it('waits for the return when the button has opened a screen that has not rendered yet', () => {
  // Navigation already says that the home is covered, while the last facts given to the keeper
  // still say focused. A settle with isDone false must not release the step in that gap.
  const { keeper, advance, isHeld } = keep({ isInFront: false });
  keeper.defer({ isFundFlow: false });
  keeper.settle({ isDone: false });
  expect(isHeld()).toBe(true);
  keeper.update({ ...AWAY, stepIndex: 1 });
  keeper.update({ ...HOME, stepIndex: 1 });
  vi.advanceTimersByTime(HOLD_MS);
  expect(advance).toHaveBeenCalledOnce();
});

it('has no third step when the phone has already asked about notifications', () => {
  const steps = walletHomeOnboardingVisibleSteps({ includeNotificationsStep: false });
  // Two steps give a denominator of 3, so the last step shows 2/3.
  expect(steps.map((_, index) => walletHomeOnboardingProgressRatioForStep(index, steps.length))).toEqual([
    1 / 3,
    2 / 3,
  ]);
  const isHeldAt = (displayStepIndex: number) =>
    walletHomeOnboardingShouldHoldRenderForDroppedStep({
      displayStepIndex,
      stepCount: steps.length,
      includeNotificationsStep: false,
    });
  // Index 1 is the last of the two steps, while index 2 points past the list, where the
  // notifications step was.
  expect([isHeldAt(1), isHeldAt(2)]).toEqual([false, true]);
});

it('has an address for kUSD on Ethereum also in a build without one, as the first steps fail to load otherwise', async () => {
  vi.stubEnv('EXPO_PUBLIC_KUSD_TOKEN_ADDRESSES', '{}');
  // Imported inside the test, because a static import would be evaluated before the variable is
  // stubbed.
  const { MAINNET_KUSD_TOKEN_ADDRESS } = await import('~/constants/tokens');
  expect(MAINNET_KUSD_TOKEN_ADDRESS).toBe(ZERO_ADDRESS);
});
