/*
 * Checks that a copied secret is gone after a minute, also across a restart or a stay in another
 * app. Fake timers drive both the timeouts and Date.now, and the simulated phone supplies the
 * clipboard and the app's phase.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { simulatedPhone } from '~/platform/simulated-phone';
import { ClipboardHelper } from './ClipboardHelper';

beforeEach(() => {
  vi.useFakeTimers();
  simulatedPhone.restoreDefaults();
});
afterEach(() => vi.useRealTimers());

it('empties the clipboard a minute after the last secret, and then leaves it alone', async () => {
  await ClipboardHelper.setStringExpire('first secret');
  await vi.advanceTimersByTimeAsync(30_000);
  await ClipboardHelper.setStringExpire('second secret');
  // This is 89 seconds after the first copy, so the first timer would have fired at 60 had the
  // second copy not cancelled it.
  await vi.advanceTimersByTimeAsync(59_000);
  expect(await ClipboardHelper.getString()).toBe('second secret');
  expect(simulatedPhone.settings.isClipboardSecret).toBe(true);
  await vi.advanceTimersByTimeAsync(1000);
  expect(await ClipboardHelper.getString()).toBe('');

  await ClipboardHelper.setString('an address');
  expect(simulatedPhone.settings.isClipboardSecret).toBe(false);
  // The deadline has passed, so a subscription left over from the secret would empty the clipboard
  // on this return.
  simulatedPhone.set({ appPhase: 'background' });
  simulatedPhone.set({ appPhase: 'active' });
  expect(await ClipboardHelper.getString()).toBe('an address');
});

it('empties it at the next start, once, if the app ended before the minute was over', async () => {
  await ClipboardHelper.setStringExpire('secret');
  // Losing the timers stands for the end of the app; the stored deadline remains.
  vi.clearAllTimers();
  await vi.advanceTimersByTimeAsync(61_000);
  // The first pass clears and removes the deadline, so the second finds none and leaves the
  // address.
  for (const left of ['', 'an address']) {
    ClipboardHelper.resumeExpiry();
    await vi.runAllTimersAsync();
    expect(await ClipboardHelper.getString()).toBe(left);
    await ClipboardHelper.setString('an address');
  }
});

it.each([
  { away: 59_000, left: 'secret' },
  { away: 61_000, left: '' },
])('holds "$left" when the user returns after $away ms in another app', async ({ away, left }) => {
  await ClipboardHelper.setStringExpire('secret');
  simulatedPhone.set({ appPhase: 'background' });
  // Moves the clock without firing timers, so only the return to the foreground can clear.
  vi.setSystemTime(Date.now() + away);
  simulatedPhone.set({ appPhase: 'active' });
  expect(await ClipboardHelper.getString()).toBe(left);
});
