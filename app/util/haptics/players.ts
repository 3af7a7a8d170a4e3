/*
 * Plays the app's haptics. Each player ends in the private play function, which reads the gate
 * options afresh on every call, so a changed setting takes effect with the next haptic. Impact
 * moments are first translated to a feel, while notification moments and styles are used as they
 * are.
 */
import { type HapticFeel, haptics } from '~/platform/haptics';
import { getHapticGateOptions, withGatedPlayback } from './gate';
import { type ImpactFeedbackStyle, type ImpactMoment, NotificationMoment } from './moments';

const FEEL_BY_MOMENT: Record<ImpactMoment, HapticFeel> = {
  quickAmountSelection: 'light',
  sliderTick: 'selection',
  edgeGestureEngage: 'light',
  pageNavigation: 'light',
  sliderGrip: 'medium',
  tabChange: 'light',
  primaryCta: 'medium',
  pullToRefreshEngage: 'light',
  pullToRefresh: 'medium',
  chartCrosshair: 'selection',
  followToggle: 'light',
};

// These never reject, so callers need not await them.
export const playImpact = (moment: ImpactMoment) => play(FEEL_BY_MOMENT[moment]);
export const playSelection = () => play('selection');
export const playNotification = (moment: NotificationMoment) => play(moment);
export const playSuccessNotification = () => play(NotificationMoment.Success);
export const playErrorNotification = () => play(NotificationMoment.Error);
export const playWarningNotification = () => play(NotificationMoment.Warning);
export const fireSwitchHaptic = (style: ImpactFeedbackStyle): void => void play(style);

/**
 * Built once, outside the hook, so that its identity is stable across renders.
 */
const PLAYERS = { playImpact, playSelection, playNotification };

/** The haptic functions for a screen. The returned object never changes. */
export const useHaptics = () => PLAYERS;

function play(feel: HapticFeel): Promise<void> {
  // The platform call is wrapped in a function so that it starts only after the gate has agreed.
  return withGatedPlayback(getHapticGateOptions(), () => haptics.play(feel));
}
