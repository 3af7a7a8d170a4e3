import { isSameHex } from '@nembra/primitives';
import { isFinalStatus, type TransactionMeta } from '@nembra/transaction-controller';
import * as v from 'valibot';
import type { TransactionPayControllerMessenger } from '../types';
import { getTransaction, updateTransaction } from '../utils/transactions';
import { type Expectation, ExpectationSchema, type ExpectedMoney, findCurrentPart } from './expectation';

/** The payment whose result is awaited. */
export type Payment = { transactionId: string; messenger: TransactionPayControllerMessenger };

const ProgressSchema = v.object({ expectation: ExpectationSchema });

const getStart = ({ relay, time }: TransactionMeta): number => relay?.time ?? time;

const isSameMoney = (one: ExpectedMoney | undefined, other: ExpectedMoney): boolean =>
  one?.chainId === other.chainId && isSameHex(one.account, other.account) && isSameHex(one.token, other.token);

/** The other payments, each with the money it expects. */
function listOthers({ messenger, transactionId }: Payment) {
  const { transactions } = messenger.call('TransactionController:getState');
  return transactions.flatMap((transaction) => {
    const { output, success } = v.safeParse(ProgressSchema, findCurrentPart(transaction.nembraPay?.progress));
    return success && transaction.id !== transactionId ? [{ transaction, expectation: output.expectation }] : [];
  });
}

/** How much of the same money the other open payments expect. */
const sumAwaited = (money: ExpectedMoney, payment: Payment): bigint =>
  listOthers(payment).reduce((sum, { transaction, expectation: { arrival, refund } }) => {
    const isUnderWay = !isFinalStatus(transaction.status) && !transaction.nembraPay?.settled;
    const awaited = isUnderWay ? [arrival, refund] : [];
    return awaited.reduce((total, one) => (one && isSameMoney(one, money) ? total + BigInt(one.amount) : total), sum);
  }, 0n);

/** Whether another open payment expects the same money: then an arrival cannot be assigned to either of them. */
export const isOneBeside = ({ arrival, refund }: Expectation, payment: Payment): boolean =>
  [arrival, refund].some((money) => money && sumAwaited(money, payment) > 0n);

/**
 * Assigns arrived money to this payment. False if it is not enough after subtracting what other payments have claimed
 * since this one began, or from the same transaction. Synchronous, so that two payments cannot claim the same money.
 *
 * For a refund, and for a result that the provider denies, money that another open payment expects does not count:
 * after a wrongly reported refund the user would pay again.
 */
export function claimMoney(
  end: keyof Expectation,
  {
    arrived,
    hash,
    isDenied = false,
    least,
    money,
  }: { arrived: bigint; hash?: string; isDenied?: boolean; least: bigint; money: ExpectedMoney },
  payment: Payment,
): boolean {
  const own = getTransaction(payment.transactionId, payment.messenger);
  const start = own ? getStart(own) : 0;
  const taken = listOthers(payment).reduce((sum, { transaction, expectation }) => {
    const { settled } = transaction.nembraPay ?? {};
    const other = settled && expectation[settled.end];
    if (!other || !isSameMoney(other, money)) return sum;
    const isCounted = hash ? isSameHex(hash, settled.hash) : settled.time >= start;
    return isCounted ? sum + BigInt(other.amount) : sum;
  }, 0n);
  const isOwn = hash !== undefined || (end === 'arrival' && !isDenied);
  if (arrived - taken - (isOwn ? 0n : sumAwaited(money, payment)) < least) return false;
  const note = 'The money that tells the end of the payment';
  updateTransaction({ ...payment, note }, (record) => {
    record.nembraPay = { ...record.nembraPay, settled: { end, time: Date.now(), ...(hash && { hash }) } };
  });
  return true;
}
