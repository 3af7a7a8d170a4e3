/*
 * Moves a shared progress value to a new ratio, at once or with an eased animation, and reports
 * the end to an optional callback. An animation already running on the value is cancelled first in
 * both cases.
 */
import { cancelAnimation, Easing, type SharedValue, type WithTimingConfig, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { WALLET_HOME_ONBOARDING_CHECKLIST_PROGRESS_BAR_MS } from './steps';

export const walletHomeOnboardingProgressTimingConfig = (duration: number): WithTimingConfig => ({
  duration,
  easing: Easing.out(Easing.cubic),
});

export function animateWalletHomeOnboardingProgressRatio(
  progress: SharedValue<number>,
  ratio: number,
  { instant = false, onComplete }: { instant?: boolean; onComplete?: (finished: boolean) => void } = {},
): void {
  cancelAnimation(progress);
  if (instant) {
    progress.value = ratio;
    onComplete?.(true);
    return;
  }
  const timing = walletHomeOnboardingProgressTimingConfig(WALLET_HOME_ONBOARDING_CHECKLIST_PROGRESS_BAR_MS);
  progress.value = withTiming(ratio, timing, (finished) => {
    // The timing callback runs on the UI thread, so onComplete has to be scheduled onto the JS
    // thread. An interrupted animation reports false.
    if (onComplete) scheduleOnRN(onComplete, finished ?? false);
  });
}
