import { expect, it, vi } from 'vitest';
import {
  getFeatureFlagValue,
  isStellarAccountsFeatureEnabled,
  parseAllowlistAssets,
  parseBlockedCountriesEnv,
  validatedVersionGatedFeatureFlag,
} from './index';

vi.mock('~/platform/app-info', () => ({ appInfo: { version: '7.50.0' } }));

it('checks version gates against the version of this app', () => {
  const flag = { enabled: true, minimumVersion: '7.50.0' };
  expect(validatedVersionGatedFeatureFlag({ value: flag })).toBe(true);
  expect(validatedVersionGatedFeatureFlag({ ...flag, minimumVersion: '7.51.0' })).toBe(false);
  expect(validatedVersionGatedFeatureFlag(true)).toBeUndefined();
});

it.each([
  [true, true],
  [{ enabled: 1, minimumVersion: '7.50.0' }, true],
  [{ value: { enabled: true, minimumVersion: '7.0.0' } }, false],
  [{ enabled: true, minimumVersion: '' }, false],
  [{ enabled: true, minimumVersion: '8.0.0' }, false],
  ['on', false],
  [null, false],
])('the Stellar flag %j is on: %s', (flag, isOn) => {
  expect(isStellarAccountsFeatureEnabled(flag)).toBe(isOn);
});

it('reads lists and build values', () => {
  expect(parseAllowlistAssets(`"EIP155:1/A", 'b' ,, `)).toEqual(['eip155:1/a', 'b']);
  expect(parseAllowlistAssets([` "A" `, `'"B"'`, '""'])).toEqual(['"a"', 'b']);
  expect(parseAllowlistAssets(['a', 7])).toEqual([]);
  expect(parseBlockedCountriesEnv(' us, ,be')).toEqual(['US', 'BE']);
  expect(parseBlockedCountriesEnv('  ')).toEqual([]);
  expect(['true', 'false', 'TRUE', undefined].map((value) => getFeatureFlagValue(value, 7))).toEqual([
    true,
    false,
    7,
    7,
  ]);
});
