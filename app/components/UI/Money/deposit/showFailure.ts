/*
 * Shows an error toast with a bold title and the description on the next line, or does nothing
 * while no toast is mounted.
 */
import { ToastVariants, toastRef } from '~/component-library/components/Toast';

export function showFailure(title: string, description: string): void {
  toastRef.current?.showToast({
    variant: ToastVariants.Icon,
    iconName: 'CircleX',
    iconColor: 'error-default',
    hapticsType: 'error',
    hasNoTimeout: false,
    labelOptions: [
      { label: title, isBold: true },
      { label: '\n', isBold: false },
      { label: description, isBold: false },
    ],
  });
}
