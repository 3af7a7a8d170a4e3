/*
 * Condenses a payment into one list item that opens its details when pressed. The wording comes
 * from the shared describing functions, so the row and the details screen name a payment alike.
 * The memo skips rendering while the same transaction object is passed, though a change reported
 * by the hooks inside still gets through.
 */
import { type CardTransaction, CardTransactionStatus } from '@nembra/card-controller';
import { AvatarIcon, ListItem, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { memo } from 'react';
import { useMask } from '~/hooks/useMask';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { getCardDeclineReasonLabel } from '~/util/card';
import { describeTime } from '~/util/describeTime';
import { getMerchantCategoryIcon } from '../util/merchantCategory';
import { describeSource, formatSignedAmount, getTransactionName, getTransactionStatus } from './describeTransaction';

/** Shows one payment: where and when, how much, and from which token. */
export const CardTransactionRow = memo(function CardTransactionRow({ transaction }: { transaction: CardTransaction }) {
  const { navigate } = useNavigation<NavigationReference>();
  const mask = useMask();
  const { id, providerId, timestamp, status, merchant, isDebit, fundingSources } = transaction;
  const hasFailed = status === CardTransactionStatus.Failed;
  const isSettled = status === CardTransactionStatus.Completed;
  // Only the first source fits in the row; the details screen lists them all. An empty list gives
  // undefined and thus no subvalue.
  const [source] = fundingSources;
  // Empty entries are dropped before joining. A completed payment shows just its time, a pending
  // one its status and time, and a failed one its status, the reason if known, and the time.
  const facts = [
    isSettled ? undefined : getTransactionStatus(transaction),
    hasFailed ? getCardDeclineReasonLabel(transaction) : undefined,
    describeTime(timestamp),
  ];
  // Failure is tested first, so a declined refund is not coloured as money received.
  const color = hasFailed ? TextColor.TextAlternative : isDebit ? TextColor.TextDefault : TextColor.SuccessDefault;
  return (
    <ListItem
      avatar={<AvatarIcon iconName={getMerchantCategoryIcon(merchant?.category)} />}
      title={getTransactionName(transaction)}
      titleProps={{ numberOfLines: 1 }}
      description={facts.filter(Boolean).join(' · ')}
      descriptionProps={hasFailed ? { color: TextColor.ErrorDefault } : undefined}
      value={mask(formatSignedAmount(transaction))}
      valueProps={{ color }}
      subvalue={source && !hasFailed ? describeSource(source, mask) : undefined}
      onPress={() => navigate(RouteNames.CARD.TRANSACTION_DETAILS, { id, providerId })}
      testID={`card-transaction-${id}`}
    />
  );
});
