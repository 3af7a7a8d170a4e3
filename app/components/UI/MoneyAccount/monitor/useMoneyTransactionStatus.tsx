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

/** In dollars, what goes in or out. Shares of the vault are no dollars: of a withdrawal the payment counts. */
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

/** Tells how money goes into the money account and out of it, wherever the user is by then. */
export function useMoneyTransactionStatus(): void {
  useTransactionToasts(isMoneyTransaction, {
    approved: describe('pending', { startAccessory: <Spinner color={IconColor.PrimaryInverse} /> }),
    confirmed: describe('success', { severity: 'success' }),
    failed: describeFailure,
    dropped: describeFailure,
  });
}
