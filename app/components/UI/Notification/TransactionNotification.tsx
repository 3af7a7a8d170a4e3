import { FontWeight, Text, TextColor, Touchable, useTailwind } from '@nembra/design-system';
import { toEvmCaipChainId } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useDispatch } from 'react-redux';
import { hideCurrentNotification } from '~/actions/notification';
import { navigateToTransactionDetails } from '~/components/UI/Activity';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { TransactionNotification as Queued } from '~/reducers/notification';
import { BaseNotification, type BaseNotificationProps } from './BaseNotification';

/** The card of a transaction, with the way to its details. */
export function TransactionNotification({ transaction, ...card }: BaseNotificationProps & Pick<Queued, 'transaction'>) {
  const tw = useTailwind();
  const dispatch = useDispatch();
  const navigation = useNavigation<NavigationReference>();
  const { id, chainId } = transaction;

  const view = () => {
    // The card takes a moment to leave after a lock, and the way to the details would close the lock screen.
    if (!EngineHolder.isUnlocked) return;
    dispatch(hideCurrentNotification());
    navigateToTransactionDetails(navigation, { transactionId: id, chainId: toEvmCaipChainId(chainId) });
  };

  return (
    <BaseNotification
      {...card}
      data={getWords(card.status, transaction)}
      action={
        <Touchable onPress={view} style={tw('min-h-11 justify-center px-1')}>
          <Text color={TextColor.PrimaryInverse} fontWeight={FontWeight.Medium} twClassName="underline">
            {strings('notifications.view')}
          </Text>
        </Touchable>
      }
    />
  );
}

/** Without a title the card has that of its status. */
function getWords(
  status: BaseNotificationProps['status'],
  { cancel, isPayment, isUnacknowledged }: Queued['transaction'],
) {
  if (isUnacknowledged) {
    return {
      title: strings('notifications.unanswered_title'),
      description: strings('notifications.unanswered_message'),
    };
  }
  const isCancelling = status === 'pending' && cancel === 'sent';
  const isWaiting = status === 'pending' || status === 'speedup';
  const ending = cancel === 'too-late' ? strings('notifications.cancel_too_late_message') : undefined;
  const isPaid = status === 'success' && isPayment;
  const payment = isPaid ? strings('notifications.success_payment_title') : undefined;
  return {
    title: isCancelling ? strings('notifications.cancel_pending_title') : payment,
    description: isWaiting ? strings('notifications.pending_message') : ending,
  };
}
