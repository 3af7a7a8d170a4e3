import { dismissToast, IconColor, Spinner, type ToastOptions, toast } from '@nembra/design-system';
import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import type { NotificationStatus } from '~/constants/notifications';
import { getTitle, type TitleValues } from './getTitle';
import { BaseNotificationTestIds } from './testIds';

export type BaseNotificationProps = {
  isVisible: boolean;
  status: NotificationStatus;
  /** Without a title it has that of its status. */
  data?: TitleValues & { title?: string; description?: string };
  /** A word to press, after the text. */
  action?: ReactNode;
  /** Milliseconds that it stays. */
  dismissDuration?: number;
  persistUntilDismiss?: boolean;
  onDismissComplete?: () => void;
};

/** The card that reports a status. It is drawn by the app's one toaster, so that no two messages cover each other. */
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
    toast({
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
    });
    return () => {
      // Once it is gone, the toast on the screen is somebody else's.
      if (!isShown) return;
      isShown = false;
      dismissToast();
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
  // A cancel that has gone through is what the user asked for.
  return { severity: ['error', 'simple_notification_rejected'].includes(status) ? 'danger' : 'success' };
}
