import { ListItem, maskOf, SensitiveTextLength, Text, TextColor, TextVariant } from '@nembra/design-system';
import { memo } from 'react';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { PerpsAssetLogo } from '../parts/PerpsAssetLogo';
import { PerpsTransactionsSelectorsIDs as ids } from '../testIds';
import { type PerpsTransaction, PerpsOrderTransactionStatus as Status } from './types';

const toColor = (isPositive: boolean) => (isPositive ? TextColor.SuccessDefault : TextColor.ErrorDefault);

const STATUS_TEXTS: Readonly<Record<string, Parameters<typeof strings>[0]>> = {
  [Status.Filled]: 'perps.transactions.order_status.filled',
  [Status.Canceled]: 'perps.transactions.order_status.canceled',
  [Status.Rejected]: 'perps.transactions.order_status.rejected',
  [Status.Triggered]: 'perps.transactions.order_status.triggered',
  [Status.Queued]: 'perps.transactions.order_status.queued',
};
export const describeOrderStatus = (status: string) => (STATUS_TEXTS[status] ? strings(STATUS_TEXTS[status]) : status);

/** The text at the end of a row. */
export function getRightContent({ fill, order, fundingAmount }: PerpsTransaction) {
  if (fill) return { text: fill.amount, color: toColor(fill.isPositive), isAmount: true };
  if (order) {
    const text = describeOrderStatus(order.text);
    return text ? { text, color: TextColor.TextAlternative, isAmount: false } : undefined;
  }
  if (!fundingAmount) return undefined;
  return { text: fundingAmount.fee, color: toColor(fundingAmount.isPositive), isAmount: true };
}

export const PerpsTransactionItem = memo(function PerpsTransactionItem({
  transaction,
  onPress,
}: {
  transaction: PerpsTransaction;
  onPress?: (transaction: PerpsTransaction) => void;
}) {
  const isHidden = useSelector(selectPrivacyMode);
  const { asset, id, subtitle, title, type } = transaction;
  const right = getRightContent(transaction);
  const isMoney = type === 'deposit' || type === 'withdrawal';
  const namesSize = type === 'trade' || type === 'order';
  return (
    <ListItem
      avatar={<PerpsAssetLogo symbol={asset} />}
      // The title of a deposit or withdrawal contains its amount, which may have to be hidden.
      title={isHidden && isMoney ? maskOf(SensitiveTextLength.Medium) : title}
      description={isHidden && namesSize ? maskOf(SensitiveTextLength.Short) : subtitle}
      value={
        right ? (
          <Text variant={TextVariant.BodySm} color={isHidden ? TextColor.TextAlternative : right.color}>
            {isHidden && right.isAmount ? maskOf(SensitiveTextLength.Short) : right.text}
          </Text>
        ) : undefined
      }
      onPress={onPress && (() => onPress(transaction))}
      testID={`${ids.ROW}${id}`}
    />
  );
});
