export {
  getHapticGateOptions,
  type HapticGateOptions,
  selectHapticsKillSwitch,
  shouldPlayHaptic,
  withGatedPlayback,
} from './gate';
export { ImpactFeedbackStyle, ImpactMoment, NotificationMoment } from './moments';
export {
  fireSwitchHaptic,
  playErrorNotification,
  playImpact,
  playNotification,
  playSelection,
  playSuccessNotification,
  playWarningNotification,
  useHaptics,
} from './players';
