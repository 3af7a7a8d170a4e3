import { IconColor, Spinner, type ToastOptions, toast, withdrawToast } from '@nembra/design-system';
import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import type { NotificationStatus } from '~/constants/notifications';
import { getTitle, type TitleValues } from './getTitle';
import { BaseNotificationTestIds } from './testIds';

export type BaseNotificationProps = {
  isVisible: boolean;
  status: NotificationStatus;
  /** Without a title, the default title of the status is used. */
  data?: TitleValues & { title?: string; description?: string };
  /** Text button after the message. */
  action?: ReactNode;
  /** Display time in milliseconds. */
  dismissDuration?: number;
  persistUntilDismiss?: boolean;
  onDismissComplete?: () => void;
};

/** Shows a status message. It uses the app's only toast area, so that two messages never overlap. */
export function BaseNotification({
  isVisible,
  status,
  data = {},
  action,
  dismissDuration,
  persistUntilDismiss,
  onDismissComplete,
}: BaseNotificationProps) {
  const { title = getTitle(status, data), description } = data;
  const reportDismissal = useEffectEvent(() => onDismissComplete?.());
  const wasVisible = useRef(false);
  const getAction = useEffectEvent(() => action);

  useEffect(() => {
    if (!isVisible) return;
    let isShown = true;
    const options: ToastOptions = {
      ...getIcon(status),
      title,
      description,
      endAccessory: getAction(),
      hasTrailingTextButton: true,
      durationMs: dismissDuration,
      hasNoTimeout: persistUntilDismiss,
      testID: BaseNotificationTestIds.CONTAINER,
      onDismiss: () => {
        if (isShown) reportDismissal();
        isShown = false;
      },
    };
    toast(options);
    return () => {
      // Once this toast has gone, the visible one belongs to another caller.
      if (!isShown) return;
      isShown = false;
      withdrawToast(options);
    };
  }, [isVisible, status, title, description, dismissDuration, persistUntilDismiss]);

  useEffect(() => {
    if (!isVisible && wasVisible.current) reportDismissal();
    wasVisible.current = isVisible;
  }, [isVisible]);

  return null;
}

function getIcon(status: NotificationStatus): Pick<ToastOptions, 'severity' | 'startAccessory'> {
  if (status === 'speedup' || status.startsWith('pending')) {
    return { startAccessory: <Spinner color={IconColor.PrimaryInverse} /> };
  }
  // A completed cancellation is a success, because the user requested it.
  return { severity: ['error', 'simple_notification_rejected'].includes(status) ? 'danger' : 'success' };
}
