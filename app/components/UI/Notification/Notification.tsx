import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import {
  hideCurrentNotification,
  removeNotificationById,
  removeNotVisibleNotifications,
  showSimpleNotification,
  showTransactionNotification,
} from '~/actions/notification';
import { NotificationManager } from '~/core/NotificationManager';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectIsUnlocked } from '~/selectors/keyringController';
import { selectCurrentRoute } from '~/selectors/navigation';
import { selectCurrentNotification } from '~/selectors/notification';
import { isConfirmationOpen } from '~/util/navigation/isConfirmationOpen';
import { BaseNotification } from './BaseNotification';
import { TransactionNotification } from './TransactionNotification';

/** Time needed to read a notification. */
const READING_MS = 1500;

/** Connects the notification manager to the app, and shows its notifications one after the other. */
export function Notification() {
  const dispatch = useDispatch();
  const navigation = useNavigation<NavigationReference>();
  const isUnlocked = useSelector(selectIsUnlocked);
  const current = useSelector(selectCurrentNotification);
  // Renders again when the route changes, because `isConfirmationOpen` does not subscribe to navigation.
  useSelector(selectCurrentRoute);
  const isConfirming = isConfirmationOpen();

  useEffect(() => {
    NotificationManager.init({
      navigation,
      showTransactionNotification: (notification) => dispatch(showTransactionNotification(notification)),
      showSimpleNotification: (notification) => dispatch(showSimpleNotification(notification)),
      hideCurrentNotification: () => dispatch(hideCurrentNotification()),
      removeNotificationById: (id) => dispatch(removeNotificationById(id)),
    });
  }, [dispatch, navigation]);

  useEffect(() => {
    if (current && !current.isVisible) dispatch(removeNotVisibleNotifications());
  }, [current, dispatch]);

  const readableId = current?.type === 'transaction' && isUnlocked && !isConfirming ? current.id : undefined;
  const status = current?.status;
  useEffect(() => {
    if (!readableId || !status) return;
    const shownAt = performance.now();
    return () => {
      // Remove it if it was visible long enough: shown again after the next confirmation, it would seem to be about
      // that payment.
      const isRead = performance.now() - shownAt > READING_MS;
      if (isRead && isConfirmationOpen()) dispatch(removeNotificationById(readableId));
    };
  }, [readableId, status, dispatch]);

  // Toasts appear above the lock screen, so they wait for the unlock. They also wait while a confirmation is open,
  // because they would cover its sender or amount.
  if (!current || !isUnlocked || isConfirming) return null;
  const card = {
    isVisible: current.isVisible,
    dismissDuration: current.autodismiss,
    onDismissComplete: () => dispatch(removeNotificationById(current.id)),
  };
  return current.type === 'simple' ? (
    <BaseNotification key={current.id} {...card} status={current.status} data={current} />
  ) : (
    <TransactionNotification key={current.id} {...card} status={current.status} transaction={current.transaction} />
  );
}
