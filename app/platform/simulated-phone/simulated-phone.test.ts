/*
 * Checks that the browser versions of several platform modules follow the simulated phone. The
 * tests change the phone through its global, use the modules as the app does, and compare the
 * results or the phone's settings.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { appState } from '~/platform/app-state';
import { biometrics } from '~/platform/biometrics';
import { clipboard } from '~/platform/clipboard';
import { fastStorage, openFastStorage } from '~/platform/fast-storage';
import { links } from '~/platform/links';
import { reachability } from '~/platform/reachability';
import { screenCapture } from '~/platform/screen-capture';
import type { SimulatedPhone } from './types';

// Test drivers use this global to control the phone.
const phone = (globalThis as unknown as { __phone: SimulatedPhone }).__phone;

// Resets the phone's settings only. Listeners and the contents of `localStorage` carry over from
// one test to the next.
beforeEach(() => phone.restoreDefaults());

it('notifies listeners of each change once, until they unsubscribe', () => {
  const online = vi.fn();
  const phase = vi.fn();
  const arrived = vi.fn();
  const stops = [reachability.subscribe(online), appState.subscribe(phase), links.subscribe(arrived)];

  phone.set({ isOnline: false, appPhase: 'background' });
  // Concerns neither the connection nor the app's phase, so it must not cause a second call with
  // the same value.
  phone.set({ clipboard: 'nothing to do with it' });
  phone.openLink('vornel://send');
  for (const stop of stops) stop();
  // Brings back both the connection and the active phase, which would add calls if a listener were
  // still subscribed.
  phone.restoreDefaults();
  phone.openLink('vornel://later');

  // Reachability also reports the current value on subscribing, hence the leading `true`. The
  // app's phase is reported only when it changes.
  expect(online.mock.calls).toEqual([[true], [false]]);
  expect(phase.mock.calls).toEqual([['background']]);
  expect(arrived.mock.calls).toEqual([['vornel://send']]);
});

// The fourth and fifth rows differ only in `allowPasscode`: without enrolled biometrics, the
// passcode turns "unavailable" into "accepted", as the owner accepts by default.
it.each([
  { settings: {}, allowPasscode: false, outcome: 'accepted' },
  { settings: { owner: 'refuses' }, allowPasscode: false, outcome: 'refused' },
  { settings: { owner: 'cancels' }, allowPasscode: true, outcome: 'cancelled' },
  { settings: { isBiometricsEnrolled: false }, allowPasscode: false, outcome: 'unavailable' },
  { settings: { isBiometricsEnrolled: false }, allowPasscode: true, outcome: 'accepted' },
  { settings: { biometricKinds: [], isPasscodeSet: false }, allowPasscode: true, outcome: 'unavailable' },
] as const)('$settings with passcode $allowPasscode: $outcome', async ({ settings, allowPasscode, outcome }) => {
  // `as const` makes the table's list readonly, which the settings do not accept. So a new array
  // is passed: an empty one for the row that names `biometricKinds`, a fingerprint for the others.
  phone.set({ ...settings, biometricKinds: 'biometricKinds' in settings ? [] : ['fingerprint'] });
  expect(await biometrics.authenticate({ title: 'Unlock', cancelLabel: 'Cancel', allowPasscode })).toBe(outcome);
});

it('copies to the clipboard and clears it', async () => {
  const changed = vi.fn();
  clipboard.subscribe(changed);
  await clipboard.write('0x01');
  expect(await clipboard.read()).toBe('0x01');
  await clipboard.clear();
  expect(phone.settings.clipboard).toBe('');
  // One call for the write and one for the clearing; reading does not count as a change.
  expect(changed).toHaveBeenCalledTimes(2);
});

it('forbids screenshots until the last screen has released them', async () => {
  await screenCapture.forbid('phrase');
  // The same screen may forbid twice but counts once, so a single `allow` releases it. The other
  // screen's ban remains.
  await screenCapture.forbid('phrase');
  await screenCapture.forbid('password');
  await screenCapture.allow('phrase');
  expect(phone.settings.screenCaptureForbiddenBy).toEqual(['password']);
});

it('clears only its own fast storage', () => {
  // Written past the module, so `keys` must not list this entry and `clear` must not remove it.
  localStorage.setItem('foreign', 'stays');
  fastStorage.set('theme', 'dark');
  expect(fastStorage.get('theme')).toBe('dark');
  expect(fastStorage.keys()).toEqual(['theme']);
  fastStorage.clear();
  expect(fastStorage.get('theme')).toBeUndefined();
  expect(localStorage.getItem('foreign')).toBe('stays');
});

it('separates named storages, even if one name is the beginning of another', () => {
  // "notes" is the beginning of "notes-old", so clearing by a bare prefix would empty both. A
  // storage named "fast-storage" must not coincide with the unnamed one either.
  openFastStorage('notes').set('seen', 'one');
  openFastStorage('notes-old').set('seen', 'two');
  openFastStorage('fast-storage').set('seen', 'three');
  expect(fastStorage.get('seen')).toBeUndefined();
  openFastStorage('notes').clear();
  expect(openFastStorage('notes').keys()).toEqual([]);
  expect(openFastStorage('notes-old').get('seen')).toBe('two');
  // The name is refused on opening, before anything can be stored under it.
  expect(() => openFastStorage('../vault')).toThrow('Not a name');
});
