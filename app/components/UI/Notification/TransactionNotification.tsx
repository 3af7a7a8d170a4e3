import { FontWeight, Text, TextColor, Touchable, useTailwind } from '@nembra/design-system';
import { toEvmCaipChainId } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useMemo } from 'react';
import { useDispatch, useStore } from 'react-redux';
import { hideCurrentNotification } from '~/actions/notification';
import { describeOwnTransaction, navigateToTransactionDetails } from '~/components/UI/Activity';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { TransactionNotification as Queued } from '~/reducers/notification';
import type { RootState } from '~/store/types';
import { BaseNotification, type BaseNotificationProps } from './BaseNotification';

/** Notification about a transaction, with a button that opens its details. */
export function TransactionNotification({ transaction, ...card }: BaseNotificationProps & Pick<Queued, 'transaction'>) {
  const tw = useTailwind();
  const dispatch = useDispatch();
  const navigation = useNavigation<NavigationReference>();
  const store = useStore<RootState>();
  const { id, chainId } = transaction;
  const { status } = card;
  const words = useMemo(() => getWords(status, transaction, store.getState()), [status, transaction, store]);

  const view = () => {
    // The toast stays for a moment after a lock, and opening the details would close the lock screen.
    if (!EngineHolder.isUnlocked) return;
    dispatch(hideCurrentNotification());
    navigateToTransactionDetails(navigation, { transactionId: id, chainId: toEvmCaipChainId(chainId) });
  };

  return (
    <BaseNotification
      {...card}
      data={words}
      action={
        <Touchable onPress={view} style={tw('-mx-1 min-h-11 justify-center px-1')}>
          <Text color={TextColor.PrimaryInverse} fontWeight={FontWeight.Medium} twClassName="underline">
            {strings('notifications.view')}
          </Text>
        </Touchable>
      }
    />
  );
}

/** Without a title, the default title of the status is used. */
function getWords(
  status: BaseNotificationProps['status'],
  { id, cancel, isPayment, isUnacknowledged }: Queued['transaction'],
  state: RootState,
) {
  if (isUnacknowledged) {
    return {
      title: strings('notifications.unanswered_title'),
      description: strings('notifications.unanswered_message'),
    };
  }
  const isCancelling = status === 'pending' && cancel === 'sent';
  const isWaiting = status === 'pending' || status === 'speedup';
  // Name the transaction: a notification that was delayed by a confirmation would otherwise seem to be about that
  // request.
  const end = status === 'error' ? 'failed' : status === 'cancelled' ? status : 'success';
  const name = describeOwnTransaction(state, { id, status: end });
  const ending = cancel === 'too-late' ? strings('notifications.cancel_too_late_message') : name;
  const isPaid = status === 'success' && isPayment;
  const payment = isPaid ? strings('notifications.success_payment_title') : undefined;
  return {
    title: isCancelling ? strings('notifications.cancel_pending_title') : payment,
    description: isWaiting ? strings('notifications.pending_message') : ending,
  };
}
