/*
 * Checks the hook's delay with fake timers and a stubbed `Appearance`. The stub keeps the listener
 * that the hook registers, so a test sends a change with `report` and then moves the clock by
 * hand.
 */
import { Appearance, type ColorSchemeName } from 'react-native';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import { useColorSchemeCustom } from './useColorSchemeCustom';

let report: (scheme: ColorSchemeName) => void;
const remove = vi.fn();

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(Appearance, 'getColorScheme').mockReturnValue('light');
  vi.spyOn(Appearance, 'addChangeListener').mockImplementation((listener) => {
    report = (colorScheme) => listener({ colorScheme } as Parameters<typeof listener>[0]);
    return { remove } as unknown as ReturnType<typeof Appearance.addChangeListener>;
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

it('applies only the latest change of each interval', async () => {
  const { result, act } = await renderHook(() => useColorSchemeCustom(100));
  // The first report starts the 100 ms timer; the next two only replace the waiting value, so the
  // last one, dark, appears at 100 ms.
  report('dark');
  report('light');
  report('dark');
  await act(() => vi.advanceTimersByTime(99));
  expect(result.current).toBe('light');
  await act(() => vi.advanceTimersByTime(1));
  expect(result.current).toBe('dark');
});

it('does not change during the event, or after unmounting', async () => {
  const { result, act, unmount } = await renderHook(() => useColorSchemeCustom());
  report('dark');
  expect(result.current).toBe('light');
  await act(() => vi.advanceTimersByTime(0));
  expect(result.current).toBe('dark');
  // Leaves a timer pending, so the zero count below shows that unmounting cleared it.
  report('light');
  await unmount();
  expect(vi.getTimerCount()).toBe(0);
  expect(remove).toHaveBeenCalled();
});
