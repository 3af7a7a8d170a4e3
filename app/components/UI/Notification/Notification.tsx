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

/** As long as it takes to read a card. */
const READING_MS = 1500;

/** Gives the notification manager its way to the user, and shows what it has to say, one after the other. */
export function Notification() {
  const dispatch = useDispatch();
  const navigation = useNavigation<NavigationReference>();
  const isUnlocked = useSelector(selectIsUnlocked);
  const current = useSelector(selectCurrentNotification);
  // The tree tells nobody of its changes; the current route does.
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
      // Told again after the next payment was confirmed, it would seem to speak of that one.
      const isRead = performance.now() - shownAt > READING_MS;
      if (isRead && isConfirmationOpen()) dispatch(removeNotificationById(readableId));
    };
  }, [readableId, status, dispatch]);

  // Toasts are drawn above the lock screen, where anybody could read them: they wait for the user. They also wait for the
  // answer to a request, and lie over neither its sender nor its amount.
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
