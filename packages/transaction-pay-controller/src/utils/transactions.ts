import { type Hex, isSameHex } from '@nembra/primitives';
import {
  hasTransactionType,
  isFinalStatus,
  type TransactionControllerState,
  type TransactionMeta,
  TransactionStatus,
  type TransactionType,
} from '@nembra/transaction-controller';
import type { TransactionPayControllerMessenger } from '../types';
import { projectLogger } from './log';

/** For a batch, the types of its calls count too. */
export function hasPayType(transaction: TransactionMeta | undefined, types: readonly TransactionType[]): boolean {
  return [transaction, ...(transaction?.nestedTransactions ?? [])].some((call) => hasTransactionType(call, types));
}

export function getTransaction(
  transactionId: string,
  messenger: TransactionPayControllerMessenger,
): TransactionMeta | undefined {
  return messenger.call('TransactionController:getState').transactions.find(({ id }) => id === transactionId);
}

/** Whether the record shows an end. Its payment is then only looked at again, and nothing is sent for it. */
export function isEnded(transactionId: string, messenger: TransactionPayControllerMessenger): boolean {
  const transaction = getTransaction(transactionId, messenger);
  return transaction !== undefined && isFinalStatus(transaction.status);
}

/** Changes a copy of the record in place and stores it. Does nothing if the record is gone. */
export function updateTransaction(
  {
    transactionId,
    messenger,
    note,
  }: { transactionId: string; messenger: TransactionPayControllerMessenger; note: string },
  callback: (transaction: TransactionMeta) => void,
): void {
  const transaction = getTransaction(transactionId, messenger);
  if (!transaction) return;
  const copy: TransactionMeta = JSON.parse(JSON.stringify(transaction));
  callback(copy);
  messenger.call('TransactionController:updateTransaction', copy, note);
}

/** Notes the transaction by which a payment's money has left. From then on, the account's balance is without it. */
export function noteSourceHash(
  sourceHash: Hex | undefined,
  { messenger, transactionId }: { messenger: TransactionPayControllerMessenger; transactionId: string },
): void {
  if (!sourceHash || getTransaction(transactionId, messenger)?.nembraPay?.sourceHash === sourceHash) return;
  updateTransaction({ transactionId, messenger, note: 'The money of the payment has left' }, (record) => {
    record.nembraPay = { ...record.nembraPay, sourceHash };
  });
}

/** Returns the confirmed record; if the user has sped the transaction up, that is the replacement. */
export async function waitForTransactionConfirmed(
  transactionId: string,
  messenger: TransactionPayControllerMessenger,
): Promise<TransactionMeta> {
  const type = getTransaction(transactionId, messenger)?.type;
  const check = (transactions: readonly TransactionMeta[]): TransactionMeta | undefined => {
    const transaction = transactions.find(({ id }) => id === transactionId);
    // A rejected transaction is removed from the state.
    const status = transaction?.status ?? TransactionStatus.rejected;
    projectLogger('Checking transaction status', { status, type });
    if (status === TransactionStatus.confirmed) return transaction;
    if (!BAD_ENDS.includes(status)) return undefined;
    const replacement = transactions.find(({ id }) => id === transaction?.replacedById);
    if (replacement && transaction && isSameCall(replacement, transaction)) return replacement;
    throw new Error(`Transaction failed - ${type} - ${transaction?.error?.message ?? status}`);
  };
  const { transactions: current } = messenger.call('TransactionController:getState');
  const settled = check(current);
  if (settled) return settled;

  return new Promise((resolve, reject) => {
    const stop = () => messenger.unsubscribe('TransactionController:stateChange', onChange);
    const onChange = (transactions: readonly TransactionMeta[]) => {
      try {
        const transaction = check(transactions);
        if (!transaction) return;
        stop();
        resolve(transaction);
      } catch (error) {
        stop();
        reject(error);
      }
    };
    const selectTransactions = ({ transactions }: TransactionControllerState) => transactions;
    messenger.subscribe('TransactionController:stateChange', onChange, selectTransactions);
  });
}

/** Calls back with the id of every transaction that the account adds on this chain from now on. */
export function collectTransactionIds(
  chainId: Hex,
  from: Hex,
  messenger: TransactionPayControllerMessenger,
  callback: (transactionId: string) => void,
): { end(): void } {
  const onAdded = (transaction: TransactionMeta) => {
    if (transaction.chainId === chainId && isSameHex(transaction.txParams.from, from)) callback(transaction.id);
  };
  messenger.subscribe('TransactionController:unapprovedTransactionAdded', onAdded);
  return { end: () => messenger.unsubscribe('TransactionController:unapprovedTransactionAdded', onAdded) };
}

const BAD_ENDS: readonly TransactionStatus[] = [
  TransactionStatus.cancelled,
  TransactionStatus.dropped,
  TransactionStatus.failed,
  TransactionStatus.rejected,
];

function isSameCall({ status, txParams }: TransactionMeta, { txParams: other }: TransactionMeta): boolean {
  const isSame = (['to', 'data', 'value'] as const).every((key) => txParams[key] === other[key]);
  return isSame && status === TransactionStatus.confirmed;
}
