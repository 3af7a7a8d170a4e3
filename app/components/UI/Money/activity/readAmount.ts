import type { Hex } from '@nembra/primitives';
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import { KUSD_DECIMALS } from '~/constants/kusd';
import { nestedTxWithType } from '~/util/money';

const { moneyAccountDeposit, tokenMethodTransfer } = TransactionType;
const SELECTOR = '0xa9059cbb';
const WORD = 64;

/** The token transfer that a transaction makes, by itself or in its batch. */
export function findTransfer(transaction: TransactionMeta): { to: Hex; amount: bigint } | undefined {
  const { data } = nestedTxWithType(transaction, tokenMethodTransfer) ?? transaction.txParams;
  if (!data?.toLowerCase().startsWith(SELECTOR)) return undefined;
  const [to, amount] = [readWord(data, 0), readWord(data, 1)];
  return to === undefined || amount === undefined
    ? undefined
    : { to: `0x${to.toString(16).padStart(40, '0')}`, amount };
}

/** How much kUSD a transaction of the money account has moved, in whole units. */
export function readMoneyAmount(transaction: TransactionMeta): BigNumber | undefined {
  const deposit = nestedTxWithType(transaction, moneyAccountDeposit)?.data;
  const units = deposit ? readWord(deposit, 1) : findTransfer(transaction)?.amount;
  if (units !== undefined) return new BigNumber(units.toString()).shiftedBy(-KUSD_DECIMALS);
  // Transfers to or from perps and predictions record only a dollar amount.
  const { targetFiat, totalFiat } = transaction.nembraPay ?? {};
  const dollars = new BigNumber(targetFiat ?? totalFiat ?? Number.NaN);
  return dollars.isFinite() ? dollars : undefined;
}

/** Argument `index` of an encoded call. */
function readWord(data: string, index: number): bigint | undefined {
  const word = data.slice(10 + index * WORD, 10 + (index + 1) * WORD);
  return word.length === WORD && /^[\da-f]+$/i.test(word) ? BigInt(`0x${word}`) : undefined;
}
