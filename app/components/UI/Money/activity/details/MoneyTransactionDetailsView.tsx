/*
 * Shows one transaction of the money account, looked up in the store by the id in the route's
 * parameters. The outer component deals with a missing record by going back; the inner one is
 * mounted only with a record and gathers the account address, pay symbol and payment method to
 * build the display info. The status in that info then decides the label, the colours, the failure
 * banner, whether the bridge fee counts and how the fee row is titled. The layout is left to
 * MoneyDetailsContent.
 */
import { BannerAlert, TextColor } from '@nembra/design-system';
import { renderShortAddress } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { useNavigation } from '@react-navigation/native';
import { BigNumber } from 'bignumber.js';
import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { useMoneyAccountInfo } from '~/components/UI/MoneyAccount';
import { strings, type TextKey } from '~/locales/i18n';
import { selectTransactionMetadataById } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';
import { moneyFormatUsd } from '~/util/money';
import { useParams } from '~/util/navigation/navUtils';
import type { MoneyActivityDisplayInfo } from '../describe';
import { onchainDisplayInfo } from '../describeOnchain';
import { findTransfer } from '../readAmount';
import { useFiatPaymentMethodName } from '../useFiatPaymentMethodName';
import { usePaySymbol } from '../usePaySymbol';
import { formatActivityDate } from './formatActivityDate';
import { MoneyDetailsContent } from './MoneyDetailsContent';

/**
 * Label key and colour for each status. The Record type makes the compiler demand an entry here
 * when the display info gains a status.
 */
const STATUSES: Record<MoneyActivityDisplayInfo['status'], [label: TextKey, color: TextColor]> = {
  confirmed: ['money.api_activity_details.completed', TextColor.SuccessDefault],
  pending: ['money.activity.pending_label', TextColor.WarningDefault],
  failed: ['money.activity.failed_label', TextColor.ErrorDefault],
};

/** Details of a deposit, withdrawal or transfer that the wallet recorded. */
export function MoneyTransactionDetailsView() {
  const { goBack } = useNavigation();
  const { transactionId } = useParams<{ transactionId: string }>();
  const transaction = useSelector((state: RootState) => selectTransactionMetadataById(state, transactionId));
  // Navigation is a side effect, so it must not run during render. If the selector stops finding
  // the record while the screen is open, this runs again and leaves the screen then too.
  useEffect(() => {
    if (!transaction) goBack();
  }, [transaction, goBack]);
  // Details is a component of its own because its hooks need a transaction, and hooks must not be
  // called conditionally.
  return transaction ? <Details transaction={transaction} /> : null;
}

function Details({ transaction }: { transaction: TransactionMeta }) {
  const address = useMoneyAccountInfo().primaryMoneyAccount?.address;
  const symbol = usePaySymbol(transaction);
  const paymentMethod = useFiatPaymentMethodName(transaction);
  const display = onchainDisplayInfo(transaction, { address, symbol, paymentMethod });
  // Without pay data both fees count as 0, and the fee row gets no value. With a bridge fee of
  // 0.50 and a network fee of 0.25, a pending or confirmed payment gives 0.75, a failed one 0.25.
  const { bridgeFeeFiat, networkFeeFiat, sourceHash } = transaction.nembraPay ?? {};
  // If the payment has failed, its service took nothing, but the chain did.
  const fee = Number((display.status !== 'failed' && bridgeFeeFiat) || 0) + Number(networkFeeFiat ?? 0);
  // Taken from the encoded call, since the "to" field of a direct token transfer holds the token
  // contract. Undefined when no token transfer is found; the recipient row then has no value, as
  // for incoming money.
  const recipient = findTransfer(transaction)?.to;
  const [label, color] = STATUSES[display.status];
  return (
    <MoneyDetailsContent
      display={{ ...display, description: display.label || display.description }}
      hero={display.description}
      notice={
        display.status === 'failed' ? (
          <BannerAlert
            severity="danger"
            twClassName="mb-4"
            title={strings('money.transaction.failed_title')}
            // Once the payment has been sent, only the chain shows where the money is.
            description={strings(
              sourceHash ? 'money.transaction.failed_after_payment' : 'money.transaction.failed_text',
            )}
          />
        ) : undefined
      }
      facts={[
        [strings('money.api_activity_details.date'), formatActivityDate(transaction.time)],
        [
          strings('money.transaction.recipient'),
          !display.isIncoming && recipient ? renderShortAddress(recipient) : undefined,
        ],
        [
          strings(display.status === 'pending' ? 'confirm.fee.at_most' : 'money.transaction.fee'),
          fee > 0 ? moneyFormatUsd(new BigNumber(fee)) : undefined,
          true,
        ],
      ]}
      statusLabel={strings(label)}
      statusColor={color}
      amountColor={
        display.status === 'failed'
          ? TextColor.TextAlternative
          : display.isIncoming
            ? TextColor.SuccessDefault
            : TextColor.TextDefault
      }
      explorerChainId={transaction.chainId}
      explorerHash={transaction.hash}
    />
  );
}
