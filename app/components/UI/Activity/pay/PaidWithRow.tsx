import type { ActivityItem } from '@nembra/activity-formatting';
import { CopyButton, KeyValueRow, Text, TextVariant } from '@nembra/design-system';
import { toEvmCaipChainId } from '@nembra/primitives';
import { strings } from '~/locales/i18n';
import { ClipboardHelper } from '~/util/clipboard';
import { ValuePair } from '../details/AmountValue';
import { useActivityNetworkName } from '../details/cells';
import { TransactionDetailsFiatOrderIdRowTestIds, TransactionDetailsSelectorIDs } from '../testIds';
import { useActivityPayMetadata } from './usePayMetadata';
import { usePayToken } from './usePayToken';

/**
 * The token that was used to pay, or in which a withdrawal was paid out. A purchase with a card shows its order
 * instead.
 */
export function PaidWithRow({ item }: { item: ActivityItem }) {
  const pay = useActivityPayMetadata(item);
  const { chainId = '0x1', fiat, isPostQuote } = pay ?? {};
  const symbol = usePayToken(pay)?.symbol;
  const network = useActivityNetworkName(toEvmCaipChainId(chainId));
  if (fiat?.orderId) return <OrderIdRow orderId={fiat.orderId} />;
  if (!symbol) return null;
  return (
    <KeyValueRow
      testID={TransactionDetailsSelectorIDs.PAID_WITH_SYMBOL}
      keyLabel={strings(isPostQuote ? 'transaction_details.paid_out_in' : 'transaction_details.paid_with')}
      value={<ValuePair main={symbol} aside={network} />}
    />
  );
}

function OrderIdRow({ orderId }: { orderId: string }) {
  return (
    <KeyValueRow
      keyLabel={strings('transaction_details.order_id')}
      value={
        <>
          <Text variant={TextVariant.BodySm} numberOfLines={1} ellipsizeMode="middle" twClassName="shrink">
            {orderId}
          </Text>
          <CopyButton
            size="sm"
            copyText={orderId}
            onCopy={ClipboardHelper.setString}
            accessibilityLabel={strings('transaction_details.copy_order_id')}
            testID={TransactionDetailsFiatOrderIdRowTestIds.COPY}
          />
        </>
      }
    />
  );
}
