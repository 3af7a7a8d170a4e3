/*
 * Builds toast options with a fixed severity for each kind; nothing appears until they are passed
 * to `showToast`.
 */
import { type ToastOptions, ToastSeverity, toast } from '@nembra/design-system';

const build =
  (severity: ToastSeverity, more?: Partial<ToastOptions>) =>
  (title: string, description?: string): ToastOptions => ({ title, description, severity, ...more });

const RewardsToastOptions = {
  success: build(ToastSeverity.Success),
  error: build(ToastSeverity.Danger),
  entriesClosed: build(ToastSeverity.Warning),
};

/**
 * Created once, so its identity stays the same between renders and it can be a hook dependency.
 */
const REWARDS_TOAST = { showToast: toast, RewardsToastOptions };

/** The toasts of the rewards: `showToast(RewardsToastOptions.error(title, description))`. */
export const useRewardsToast = () => REWARDS_TOAST;
