import { IconColor, Spinner, type ToastOptions } from '@nembra/design-system';
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import { KUSD_DECIMALS } from '~/constants/kusd';
import { useTransactionToasts } from '~/hooks/useTransactionToasts';
import { strings } from '~/locales/i18n';
import {
  isMoneyDepositTx,
  isMoneyWithdrawTx,
  moneyFormatUsd,
  nestedTxWithType,
  readWithdrawnPayment,
} from '~/util/money';
import { decodeTellerAmount } from './decodeTellerAmount';
import { resolveWithdrawDestination } from './resolveWithdrawDestination';

const isMoneyTransaction = (transaction: TransactionMeta) =>
  isMoneyDepositTx(transaction) || isMoneyWithdrawTx(transaction);

/** The amount in dollars. A withdrawal's call counts in shares, so its payment is used instead. */
function describeAmount(transaction: TransactionMeta): string {
  const type = TransactionType.moneyAccountDeposit;
  const units = isMoneyWithdrawTx(transaction)
    ? readWithdrawnPayment(transaction)?.units
    : decodeTellerAmount(type, nestedTxWithType(transaction, type)?.data);
  return units === undefined ? '' : moneyFormatUsd(new BigNumber(units.toString()).shiftedBy(-KUSD_DECIMALS));
}

const describe = (stage: 'pending' | 'success' | 'failed', look: ToastOptions) => (transaction: TransactionMeta) => {
  const amount = describeAmount(transaction);
  if (isMoneyDepositTx(transaction)) return { ...look, title: strings(`money.toasts.deposit_${stage}`, { amount }) };
  const destination = resolveWithdrawDestination(transaction);
  return {
    ...look,
    title: strings(`money.toasts.withdraw_${stage}`, { amount }),
    ...(destination && { description: strings('money.toasts.withdraw_to', { destination }) }),
  };
};

const describeFailure = describe('failed', { severity: 'danger' });

/** Shows the progress of deposits and withdrawals in toasts, on whichever screen the user is. */
export function useMoneyTransactionStatus(): void {
  useTransactionToasts(isMoneyTransaction, {
    approved: describe('pending', { startAccessory: <Spinner color={IconColor.PrimaryInverse} /> }),
    confirmed: describe('success', { severity: 'success' }),
    failed: describeFailure,
    dropped: describeFailure,
  });
}
