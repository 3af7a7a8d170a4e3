/*
 * Checks that the phone's `clearCookies` clears both the cookie store and the `WebStorage` module,
 * with the native parts replaced by spies.
 */
import { expect, it, vi } from 'vitest';
import { webViews } from './index.ts';

/**
 * Vitest moves `vi.mock` above the imports, so its factories need values that are hoisted too. The
 * cookie spy must call `done`, or `clearCookies` would never finish.
 */
const { phone } = vi.hoisted(() => ({
  phone: { clearCookies: vi.fn((done: () => void) => done()), clearStorage: vi.fn(async () => undefined) },
}));
vi.mock('react-native', () => ({ default: { Networking: { clearCookies: phone.clearCookies } } }));
vi.mock('expo', () => ({
  requireOptionalNativeModule: (name: string) => (name === 'WebStorage' ? { clear: phone.clearStorage } : null),
}));
vi.mock('./WebView', () => ({ WebView: () => null }));

it('also removes logins that sites store outside of cookies', async () => {
  await webViews.clearCookies?.();
  expect([phone.clearCookies.mock.calls.length, phone.clearStorage.mock.calls.length]).toEqual([1, 1]);
});
