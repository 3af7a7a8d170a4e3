import { type ToastOptions, type ToastRef, ToastVariants, toastRef } from '~/component-library/components/Toast';

type Message = { title: string; description: string };
type Look = Pick<ToastOptions, 'iconName' | 'iconColor' | 'hapticsType'>;

const SUCCESS: Look = { iconName: 'Confirmation', iconColor: 'success-default', hapticsType: 'success' };
const FAILURE: Look = { iconName: 'CircleX', iconColor: 'error-default', hapticsType: 'error' };
const WARNING: Look = { iconName: 'Warning', iconColor: 'warning-default', hapticsType: 'warning' };

const build = ({ title, description }: Message, look: Look, more?: Partial<ToastOptions>): ToastOptions => ({
  variant: ToastVariants.Icon,
  hasNoTimeout: false,
  labelOptions: [
    { label: title, isBold: true },
    { label: '\n', isBold: false },
    { label: description, isBold: false },
  ],
  ...look,
  ...more,
});

type SuccessToast = Message & {
  showToast: ToastRef['showToast'];
  iconColor: NonNullable<ToastOptions['iconColor']>;
  iconName?: ToastOptions['iconName'];
};

export function showSuccessToast({ showToast, iconColor, iconName = 'Confirmation', ...message }: SuccessToast): void {
  showToast(build(message, { ...SUCCESS, iconColor, iconName }));
}

/** The toasts of the feature. */
export const PredictToasts = {
  success: (message: Message, more?: Partial<ToastOptions>) => build(message, SUCCESS, more),
  inProgress: (message: Message, more?: Partial<ToastOptions>) => build(message, { iconName: 'Clock' }, more),
  warning: (message: Message) => build(message, WARNING),
  failed: (message: Message) => build(message, FAILURE),
};

export const showPredictToast = (options: ToastOptions): void => toastRef.current?.showToast(options);
