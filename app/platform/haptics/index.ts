/*
 * Maps each feel to one call of the haptics library, and plays it without making the caller wait.
 */
import {
  ImpactFeedbackStyle,
  impactAsync,
  NotificationFeedbackType,
  notificationAsync,
  selectionAsync,
} from 'expo-haptics';
import type { HapticFeel, Haptics } from './types';

export type { HapticFeel, Haptics } from './types';

/**
 * The `Record` type makes the compiler demand an entry for each feel.
 */
const PLAY: Record<HapticFeel, () => Promise<void>> = {
  selection: () => selectionAsync(),
  light: () => impactAsync(ImpactFeedbackStyle.Light),
  medium: () => impactAsync(ImpactFeedbackStyle.Medium),
  heavy: () => impactAsync(ImpactFeedbackStyle.Heavy),
  success: () => notificationAsync(NotificationFeedbackType.Success),
  warning: () => notificationAsync(NotificationFeedbackType.Warning),
  error: () => notificationAsync(NotificationFeedbackType.Error),
};

/**
 * Nobody awaits the promise, so a failure is swallowed here instead of surfacing as an unhandled
 * rejection.
 */
export const haptics: Haptics = {
  play: (feel) => void PLAY[feel]().catch(() => undefined),
};
