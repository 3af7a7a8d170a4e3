/*
 * Decides which wallet transactions belong to the money account's activity, and under which
 * filter. Batched transactions are recognised by the type of a nested call. Money coming back from
 * perps or predict counts as a deposit, and money going there as a transfer. The two tests do not
 * exclude each other.
 */
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import {
  isKusdOnMoneyAccountChain,
  isPerpsPredictMoneyDeposit,
  isPerpsPredictMoneyWithdraw,
  nestedTxWithType,
} from '~/util/money';

const { incoming, moneyAccountDeposit, moneyAccountWithdraw, simpleSend } = TransactionType;
const { tokenMethodTransfer, tokenMethodTransferFrom } = TransactionType;

export function isKusdErc20Transfer({ type, txParams, transferInformation, chainId }: TransactionMeta): boolean {
  if (type !== tokenMethodTransfer && type !== tokenMethodTransferFrom) return false;
  // The decoded transfer details may be missing. In a direct token call `to` is the token
  // contract, so it serves as the second source.
  const { contractAddress } = transferInformation ?? {};
  return (
    (typeof contractAddress === 'string' && isKusdOnMoneyAccountChain(contractAddress, chainId)) ||
    isKusdOnMoneyAccountChain(txParams.to, chainId)
  );
}

export const isMoneyActivityDeposit = (transaction: TransactionMeta): boolean =>
  transaction.type === incoming ||
  transaction.type === moneyAccountDeposit ||
  isKusdErc20Transfer(transaction) ||
  isPerpsPredictMoneyWithdraw(transaction) ||
  nestedTxWithType(transaction, moneyAccountDeposit) !== undefined;

export const isMoneyActivityTransfer = (transaction: TransactionMeta): boolean =>
  transaction.type === moneyAccountWithdraw ||
  transaction.type === simpleSend ||
  isPerpsPredictMoneyDeposit(transaction) ||
  nestedTxWithType(transaction, moneyAccountWithdraw) !== undefined;

export const isMoneyActivityTransaction = (transaction: TransactionMeta): boolean =>
  isMoneyActivityDeposit(transaction) || isMoneyActivityTransfer(transaction);
