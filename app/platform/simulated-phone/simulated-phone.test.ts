import { beforeEach, expect, it, vi } from 'vitest';
import { appState } from '~/platform/app-state';
import { biometrics } from '~/platform/biometrics';
import { clipboard } from '~/platform/clipboard';
import { fastStorage, openFastStorage } from '~/platform/fast-storage';
import { links } from '~/platform/links';
import { reachability } from '~/platform/reachability';
import { screenCapture } from '~/platform/screen-capture';
import type { SimulatedPhone } from './types';

// As a driver outside the page reaches it.
const phone = (globalThis as unknown as { __phone: SimulatedPhone }).__phone;

beforeEach(() => phone.restoreDefaults());

it('tells listeners of each change once, until they stop', () => {
  const online = vi.fn();
  const phase = vi.fn();
  const arrived = vi.fn();
  const stops = [reachability.subscribe(online), appState.subscribe(phase), links.subscribe(arrived)];

  phone.set({ isOnline: false, appPhase: 'background' });
  phone.set({ clipboard: 'nothing to do with it' });
  phone.openLink('vornel://send');
  for (const stop of stops) stop();
  phone.restoreDefaults();
  phone.openLink('vornel://later');

  expect(online.mock.calls).toEqual([[true], [false]]);
  expect(phase.mock.calls).toEqual([['background']]);
  expect(arrived.mock.calls).toEqual([['vornel://send']]);
});

it.each([
  { settings: {}, allowPasscode: false, outcome: 'accepted' },
  { settings: { owner: 'refuses' }, allowPasscode: false, outcome: 'refused' },
  { settings: { owner: 'cancels' }, allowPasscode: true, outcome: 'cancelled' },
  { settings: { isBiometricsEnrolled: false }, allowPasscode: false, outcome: 'unavailable' },
  { settings: { isBiometricsEnrolled: false }, allowPasscode: true, outcome: 'accepted' },
  { settings: { biometricKinds: [], isPasscodeSet: false }, allowPasscode: true, outcome: 'unavailable' },
] as const)('$settings with passcode $allowPasscode: $outcome', async ({ settings, allowPasscode, outcome }) => {
  phone.set({ ...settings, biometricKinds: 'biometricKinds' in settings ? [] : ['fingerprint'] });
  expect(await biometrics.authenticate({ title: 'Unlock', cancelLabel: 'Cancel', allowPasscode })).toBe(outcome);
});

it('copies, and empties the clipboard', async () => {
  const changed = vi.fn();
  clipboard.subscribe(changed);
  await clipboard.write('0x01');
  expect(await clipboard.read()).toBe('0x01');
  await clipboard.clear();
  expect(phone.settings.clipboard).toBe('');
  expect(changed).toHaveBeenCalledTimes(2);
});

it('forbids screenshots until the last who asked has let go', async () => {
  await screenCapture.forbid('phrase');
  await screenCapture.forbid('phrase');
  await screenCapture.forbid('password');
  await screenCapture.allow('phrase');
  expect(phone.settings.screenCaptureForbiddenBy).toEqual(['password']);
});

it('clears its own fast values and no others', () => {
  localStorage.setItem('foreign', 'stays');
  fastStorage.set('theme', 'dark');
  expect(fastStorage.get('theme')).toBe('dark');
  expect(fastStorage.keys()).toEqual(['theme']);
  fastStorage.clear();
  expect(fastStorage.get('theme')).toBeUndefined();
  expect(localStorage.getItem('foreign')).toBe('stays');
});

it('keeps the values of named instances apart, also where one name begins like another', () => {
  openFastStorage('notes').set('seen', 'one');
  openFastStorage('notes-old').set('seen', 'two');
  openFastStorage('fast-storage').set('seen', 'three');
  expect(fastStorage.get('seen')).toBeUndefined();
  openFastStorage('notes').clear();
  expect(openFastStorage('notes').keys()).toEqual([]);
  expect(openFastStorage('notes-old').get('seen')).toBe('two');
  expect(() => openFastStorage('../vault')).toThrow('Not a name');
});
