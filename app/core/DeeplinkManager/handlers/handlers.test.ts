import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { setExistingUser } from '~/actions/user';
import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder, type NavigationReference } from '~/navigation/NavigationHolder';
import { createStore } from '~/store/createStore';
import { formattedDeeplinkParsedValue } from './formattedDeeplinkParsedValue';
import { handleFastOnboarding } from './handleFastOnboarding';
import { handlePrivacyUrl } from './handlePrivacyUrl';
import { navigateToHomeUrl } from './navigateToHomeUrl';

const navigate = vi.fn();
const reset = vi.fn();

beforeEach(() => {
  ReduxService.store = createStore();
  NavigationHolder.navigation = { navigate, reset, getRootState: () => undefined } as unknown as NavigationReference;
});
afterEach(() => {
  NavigationHolder.navigation = undefined;
  vi.clearAllMocks();
});

/** The parameters with which the innermost screen is opened. */
const readTarget = (calls: unknown[][]) => JSON.stringify(calls.at(-1));

it.each([
  ['?openNetworkSelector=TRUE', true],
  ['?openNetworkSelector=1', false],
  ['', false],
])('home%s opens the choice of networks: %s', async (homePath, isOpen) => {
  await navigateToHomeUrl({ homePath });
  expect(readTarget(navigate.mock.calls).includes('"openNetworkSelector":true')).toBe(isOpen);
});

it.each([
  ['?tab=trade', 'VornSwap'],
  ['?tab=ecosystem', 'Ecosystem'],
  ['?tab=activity', 'TransactionsView'],
  ['?tab=__proto__', 'WalletHome'],
])('home%s opens the tab %s', async (homePath, tab) => {
  await navigateToHomeUrl({ homePath });
  expect(readTarget(navigate.mock.calls)).toContain(`"screen":"${tab}"`);
});

it.each([
  ['?setting=data-collection', 'data-collection'],
  ['?setting=anything', 'kestlytics'],
  ['', 'kestlytics'],
])('privacy%s shows %s', async (privacyPath, section) => {
  await handlePrivacyUrl({ privacyPath });
  expect(readTarget(navigate.mock.calls)).toContain(`"scrollToSection":"${section}"`);
});

it('begins a known kind of setup, and never when there is a wallet already', () => {
  expect(handleFastOnboarding({ onboardingPath: '?type=telegram' })).toBe(false);
  expect(reset).not.toHaveBeenCalled();
  expect(handleFastOnboarding({ onboardingPath: '?type=srp&existing=true' })).toBe(true);
  expect(readTarget(reset.mock.calls)).toContain('{"onboardingType":"srp","existing":"true"}');

  ReduxService.store.dispatch(setExistingUser(true));
  expect(handleFastOnboarding({ onboardingPath: '?type=srp' })).toBe(true);
  expect([reset.mock.calls.length, navigate.mock.calls.length]).toEqual([1, 1]);
});

it.each([
  ['1.5e3', '1500'],
  ['2e18', `2${'0'.repeat(18)}`],
  ['007', '7'],
])('the amount %s is %s', (text, digits) => {
  expect(formattedDeeplinkParsedValue(text)).toBe(digits);
});

it.each(['1.5', '-1', '', '1e-3', '0x10', '1e99999999', '9'.repeat(79)])('takes no amount from "%s"', (text) => {
  expect(() => formattedDeeplinkParsedValue(text)).toThrow();
});
