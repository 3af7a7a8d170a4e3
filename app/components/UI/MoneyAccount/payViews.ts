import { fromTokenMinimalUnit, type Hex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { createPayView, type PayArea, useMoneyAccountUnits } from '~/components/UI/TransactionPay';
import { KUSD_DECIMALS, KUSD_TOKEN, KUSD_TOKEN_ADDRESS } from '~/constants/kusd';
import {
  type MoneyAmountUpdate,
  updateMoneyAccountDepositTokenAmount,
  updateMoneyAccountWithdrawTokenAmount,
} from '~/core/MoneyAccount';
import { readWithdrawnPayment } from '~/util/money';
import { updateAtomicBatchData } from '~/util/transaction-controller';
import { useDepositBeginsWithAll } from './useMoneyAccountDepositPrefillEnabled';
import { MoneyReceiverRow } from './withdrawalRows';

const getToken: PayArea['getToken'] = ({ chainId }) => ({ ...KUSD_TOKEN, address: KUSD_TOKEN_ADDRESS, chainId });

const toHuman = (units: bigint) => fromTokenMinimalUnit(units, KUSD_DECIMALS);

async function apply({ id: transactionId }: TransactionMeta, updates: readonly MoneyAmountUpdate[]): Promise<void> {
  if (updates.length === 0) throw new Error('The savings vault cannot be reached');
  for (const { nestedTransactionIndex: transactionIndex, transactionData } of updates) {
    await updateAtomicBatchData({ transactionId, transactionData, transactionIndex });
  }
}

/** Confirmation of a money account deposit, paid with any token. */
export const createMoneyAccountDepositView = (area: Pick<PayArea, 'Rows'> = {}) =>
  createPayView({
    ...area,
    title: 'pay.money_account_deposit',
    getToken,
    useBeginsWithAll: useDepositBeginsWithAll,
    returnsToSource: true,
    setAmount: async (transaction, amount) =>
      apply(transaction, await updateMoneyAccountDepositTokenAmount(transaction, toHuman(amount))),
  });

/** The recipient of a withdrawal. Each change of the amount rebuilds the payment, and must include it again. */
function readRecipient(transaction: TransactionMeta): Hex {
  const { recipient } = readWithdrawnPayment(transaction) ?? {};
  if (!recipient) throw new Error('The withdrawal names nobody who is paid');
  return recipient as Hex;
}

/** Confirmation of a money account withdrawal, received as any token on any network. */
export const moneyAccountWithdrawView = createPayView({
  title: 'pay.money_account_withdraw',
  getToken,
  useBalance: useMoneyAccountUnits,
  Rows: MoneyReceiverRow,
  returnsToSource: true,
  setAmount: async (transaction, amount) =>
    apply(
      transaction,
      await updateMoneyAccountWithdrawTokenAmount(transaction, toHuman(amount), readRecipient(transaction)),
    ),
});
