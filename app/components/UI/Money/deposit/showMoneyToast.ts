/*
 * Shows a success or failure toast with a bold title and the description on the line below it.
 */
import { type ToastOptions, ToastVariants, toastRef } from '~/component-library/components/Toast';

/**
 * `as const satisfies` checks the entries against ToastOptions yet keeps their exact keys, so a
 * new look added here becomes a valid `look` argument.
 */
const LOOKS = {
  success: { iconName: 'Confirmation', iconColor: 'success-default', hapticsType: 'success' },
  failure: { iconName: 'CircleX', iconColor: 'error-default', hapticsType: 'error' },
} as const satisfies Record<string, Partial<ToastOptions>>;

export function showMoneyToast(look: keyof typeof LOOKS, title: string, description: string): void {
  toastRef.current?.showToast({
    variant: ToastVariants.Icon,
    ...LOOKS[look],
    hasNoTimeout: false,
    labelOptions: [
      { label: title, isBold: true },
      { label: '\n', isBold: false },
      { label: description, isBold: false },
    ],
  });
}
