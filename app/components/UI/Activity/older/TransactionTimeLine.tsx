import { type ActivityItem, getLocalGroup } from '@nembra/activity-formatting';
import { Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectSelectedAccountGroupInternalAccounts } from '~/selectors/accountTreeController';
import { formatDateAndTime } from '~/util/intl';
import { STATUS_DISPLAY } from '../details/cells';
import { ListItem } from '../row/ListItem';
import { transactionStatusTestId } from '../testIds';
import { describeNonceAndDevice } from './describeNonceAndDevice';

/** An item's time and status and, for the account's own transactions, the nonce. */
export function TransactionTimeLine({ item, index }: { item: ActivityItem; index: number }) {
  const tw = useTailwind();
  const accounts = useSelector(selectSelectedAccountGroupInternalAccounts);
  const { key, color } = STATUS_DISPLAY[item.status];
  const origin = describeNonceAndDevice(
    getLocalGroup(item)?.primaryTransaction,
    accounts.map(({ address }) => address),
  );
  const date = formatDateAndTime(item.timestamp);
  return (
    <ListItem style={tw('flex-row items-baseline justify-between gap-3 pt-3')}>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="shrink">
        {origin ? [origin.nonce && `${origin.nonce} -`, date, origin.device].filter(Boolean).join(' ') : date}
      </Text>
      <Text variant={TextVariant.BodySm} color={color} testID={transactionStatusTestId(index)}>
        {strings(key)}
      </Text>
    </ListItem>
  );
}
