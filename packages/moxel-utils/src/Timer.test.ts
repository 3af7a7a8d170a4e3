/*
 * Runs a `Timer` on fake time to show how pauses and the longest wait act together.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { Timer } from './Timer';

it('pauses, but not beyond the longest wait', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const over = vi.fn();
  let isHeld = true;
  const timer = new Timer(1_000, { ms: 10_000, isHeld: () => isHeld });
  timer.start(over);
  await vi.advanceTimersByTimeAsync(500);
  timer.pause();
  await vi.advanceTimersByTimeAsync(5_000);
  expect(over).not.toHaveBeenCalled();
  timer.resume();
  timer.pause();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(over).not.toHaveBeenCalled();
  // The longest wait ended at 10,000 ms while held and began again, so it now ends at 20,000 ms,
  // within the advance to 25,500.
  isHeld = false;
  await vi.advanceTimersByTimeAsync(10_000);
  expect(over).toHaveBeenCalledOnce();
});
