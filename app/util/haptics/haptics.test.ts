/*
 * Checks through the public players that a haptic reaches the platform only when the user's
 * setting and the remote switch allow it, and that a failing motor stays hidden from the caller.
 * Each case puts its own store into ReduxService, because the gate reads the state from there when
 * a player is called.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { ReduxService } from '~/core/redux/ReduxService';
import { haptics } from '~/platform/haptics';
import { createStore } from '~/store/createStore';
import type { RootState } from '~/store/types';
import { ImpactMoment, playImpact, playSuccessNotification } from './index';

afterEach(() => vi.restoreAllMocks());

// An undefined setting counts as on, since only false blocks. A switch with a minimum version
// applies from that version on: 0.1.0 is reached and blocks, 99.0.0 is not.
it.each([
  { hapticsEnabled: undefined, killSwitch: undefined, plays: true },
  { hapticsEnabled: false, killSwitch: undefined, plays: false },
  { hapticsEnabled: true, killSwitch: true, plays: false },
  { hapticsEnabled: true, killSwitch: { enabled: true, minimumVersion: '0.1.0' }, plays: false },
  { hapticsEnabled: true, killSwitch: { enabled: true, minimumVersion: '99.0.0' }, plays: true },
])('setting $hapticsEnabled, remote switch $killSwitch: $plays', async ({ hapticsEnabled, killSwitch, plays }) => {
  const flags = { remoteFeatureFlags: { hapticsKillSwitch: killSwitch } };
  const preloadedState = {
    settings: { ...createStore().getState().settings, hapticsEnabled },
    engine: { backgroundState: { RemoteFeatureFlagController: flags } },
  };
  ReduxService.store = createStore({ preloadedState: preloadedState as unknown as RootState });
  const play = vi.spyOn(haptics, 'play');
  await playImpact(ImpactMoment.PrimaryCTA);
  expect(play.mock.calls).toEqual(plays ? [['medium']] : []);
});

it('does not reject when the phone cannot vibrate', async () => {
  ReduxService.store = createStore();
  // The mock throws synchronously; this is still caught because the gate calls it inside its try.
  vi.spyOn(haptics, 'play').mockImplementation(() => {
    throw new Error('no motor');
  });
  await expect(playSuccessNotification()).resolves.toBeUndefined();
});
