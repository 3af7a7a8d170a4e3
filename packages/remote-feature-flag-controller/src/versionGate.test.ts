/*
 * Pins down how versions are ordered and when a flag with a minimum version counts as open for
 * version 1.0.0.
 */
import { expect, it } from 'vitest';
import { isVersionAtLeast, isVersionGateOpen } from './index';

// Parts compare as numbers, so 50 is above 9 and beta.10 above beta.2. A prerelease is below its
// release, and an unreadable or absent version gives false.
it.each([
  ['7.50.0', '7.50.0', true],
  ['7.50.0', '7.9.1', true],
  ['7.50.0', '7.50.1', false],
  ['7.50.0-beta.2', '7.50.0', false],
  ['7.50.0-beta.10', '7.50.0-beta.2', true],
  ['7.50.0', '7.50.0-rc', true],
  ['7.50.0', '', false],
  ['7.50.0', 'soon', false],
  [undefined, '1.0.0', false],
])('%s is at least %s: %s', (version, minimum, expected) => {
  expect(isVersionAtLeast(version, minimum)).toBe(expected);
});

const gate = { enabled: true, minimumVersion: '1.0.0' };

// A value that is no gate gives undefined, which callers can tell from a closed gate's false. One
// enclosing "value" record is accepted, two are not.
it.each([
  [gate, true],
  [{ value: gate }, true],
  [{ value: { value: gate } }, undefined],
  [{ enabled: false, minimumVersion: '1.0.0' }, false],
  [{ enabled: true, minimumVersion: '' }, false],
  [{ enabled: 'true', minimumVersion: '1.0.0' }, undefined],
  [true, undefined],
  [null, undefined],
])('the gate of %j is open: %s', (flag, expected) => {
  expect(isVersionGateOpen(flag, '1.0.0')).toBe(expected);
});
