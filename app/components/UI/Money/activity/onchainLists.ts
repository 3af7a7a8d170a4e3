import { isSameAddress } from '@nembra/primitives';
import { type TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import { createSelector } from 'reselect';
import { selectPrimaryMoneyAccount } from '~/selectors/moneyAccountController';
import { selectNonReplacedTransactions } from '~/selectors/transactionController';
import { isPerpsPredictMoneyDeposit, isPerpsPredictMoneyWithdraw } from '~/util/money';
import {
  isKusdErc20Transfer,
  isMoneyActivityDeposit,
  isMoneyActivityTransaction,
  isMoneyActivityTransfer,
} from './classify';
import { findTransfer } from './readAmount';

/** The user has not approved these, so nothing has happened. */
const UNBORN: readonly TransactionStatus[] = [TransactionStatus.unapproved, TransactionStatus.rejected];

/** The wallet's own records of money account transactions. */
export const selectMoneyTransactions = createSelector(
  [selectNonReplacedTransactions, (state) => selectPrimaryMoneyAccount(state)?.address],
  (transactions, address) => {
    const own = address ? transactions.filter((one) => isOfAccount(one, address) && !UNBORN.includes(one.status)) : [];
    // A plain transfer is incoming when the money account is its recipient.
    const isIncoming = (transaction: TransactionMeta) =>
      !isKusdErc20Transfer(transaction) || isSameAddress(findTransfer(transaction)?.to ?? '', address ?? '');
    const isDeposit = (transaction: TransactionMeta) => isMoneyActivityDeposit(transaction) && isIncoming(transaction);
    return {
      all: own.filter(isMoneyActivityTransaction),
      deposits: own.filter(isDeposit),
      transfers: own.filter(
        (transaction) =>
          !isDeposit(transaction) && (isMoneyActivityTransfer(transaction) || isKusdErc20Transfer(transaction)),
      ),
    };
  },
);

function isOfAccount(transaction: TransactionMeta, address: string): boolean {
  const { from, to } = transaction.txParams;
  // This transaction is a step of another payment, which has its own entry.
  if (transaction.paysFor) return false;
  if (isPerpsPredictMoneyDeposit(transaction) || isPerpsPredictMoneyWithdraw(transaction)) return true;
  return [from, to, findTransfer(transaction)?.to].some((one) => one !== undefined && isSameAddress(one, address));
}
