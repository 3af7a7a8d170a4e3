import { isSameHex } from '@nembra/primitives';
import { parseStandardTokenTransactionData, type TransactionMeta } from '@nembra/transaction-controller';
import { findSentTokens } from './findReceivedTokens';

/** What a payment with a token has taken from its sender: not every token moves what it is asked to. */
export function readSentAmount(transaction: TransactionMeta): string | undefined {
  const logged = sumSent(transaction);
  if (logged === 0n) return undefined;
  // A fee that the token does not log was seen by the trial run.
  const simulated = BigInt(findSimulatedLoss(transaction)?.difference ?? 0);
  return String(simulated > logged ? simulated : logged);
}

/** Whether a token has refused a payment by its answer, which the chain does not look at. */
export function hasMovedNothing(transaction: TransactionMeta): boolean {
  const { simulationData, txParams, txReceipt } = transaction;
  const call = parseStandardTokenTransactionData(txParams.data);
  const isPayment =
    call?.name === 'transfer' && call.args._value !== 0n && !isSameHex(String(call.args._to), txParams.from);
  // Some tokens log nothing: without a trial run nobody knows.
  if (!isPayment || !txReceipt?.logs || !simulationData || simulationData.error) return false;
  return sumSent(transaction) === 0n && !findSimulatedLoss(transaction);
}

function sumSent({ txParams, txReceipt }: TransactionMeta): bigint {
  return findSentTokens(txReceipt?.logs, txParams.from)
    .filter(({ address }) => isSameHex(address, txParams.to))
    .reduce((sum, { amount }) => sum + amount, 0n);
}

const findSimulatedLoss = ({ simulationData, txParams }: TransactionMeta) =>
  simulationData?.tokenBalanceChanges.find(({ address, isDecrease }) => isDecrease && isSameHex(address, txParams.to));
