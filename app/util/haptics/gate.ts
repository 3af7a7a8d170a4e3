import { ReduxService } from '~/core/redux/ReduxService';
import { FeatureFlagNames, selectRemoteFeatureFlags, validatedVersionGatedFeatureFlag } from '~/util/remoteFeatureFlag';

export type HapticGateOptions = { reducedHaptics: boolean; killSwitchActive: boolean };

/** Plays a haptic unless the user or the remote switch has turned haptics off. Never rejects. */
export async function withGatedPlayback(options: HapticGateOptions, play: () => void | Promise<void>): Promise<void> {
  if (!shouldPlayHaptic(options)) return;
  try {
    await play();
  } catch {
    // A missing vibration is harmless, so the error is ignored.
  }
}

export function shouldPlayHaptic({ reducedHaptics, killSwitchActive }: HapticGateOptions): boolean {
  return !reducedHaptics && !killSwitchActive;
}

export function getHapticGateOptions(): HapticGateOptions {
  if (!ReduxService.hasStore) return { reducedHaptics: false, killSwitchActive: false };
  const state = ReduxService.store.getState();
  return { reducedHaptics: state.settings.hapticsEnabled === false, killSwitchActive: selectHapticsKillSwitch(state) };
}

export function selectHapticsKillSwitch(state: ReturnType<typeof ReduxService.store.getState>): boolean {
  const flag = selectRemoteFeatureFlags(state)[FeatureFlagNames.hapticsKillSwitch];
  return typeof flag === 'boolean' ? flag : (validatedVersionGatedFeatureFlag(flag) ?? false);
}
