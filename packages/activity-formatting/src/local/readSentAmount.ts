import { isSameHex } from '@nembra/primitives';
import { parseStandardTokenTransactionData, type TransactionMeta } from '@nembra/transaction-controller';
import { findGasFeeToken } from '../fees';
import { findSentTokens } from './findReceivedTokens';

/** The amount that a token payment really took from the sender, without the fee for its relay. Some tokens move more or less than requested. */
export function readSentAmount(transaction: TransactionMeta): string | undefined {
  const logged = sumSent(transaction);
  if (logged === 0n) return undefined;
  // The simulation also shows fees that the token doesn't log.
  const simulated = BigInt(findSimulatedLoss(transaction)?.difference ?? 0);
  return String(simulated > logged ? simulated : logged);
}

/** Whether a mined token payment moved nothing: some tokens return false instead of reverting. */
export function hasMovedNothing(transaction: TransactionMeta): boolean {
  const { simulationData, txParams, txReceipt } = transaction;
  const call = parseStandardTokenTransactionData(txParams.data);
  const isPayment =
    call?.name === 'transfer' && call.args._value !== 0n && !isSameHex(String(call.args._to), txParams.from);
  // Some tokens log nothing, so it is unknown without a simulation.
  if (!isPayment || !txReceipt?.logs || !simulationData || simulationData.error) return false;
  return sumSent(transaction) === 0n && !findSimulatedLoss(transaction);
}

function sumSent(transaction: TransactionMeta): bigint {
  const { txParams, txReceipt } = transaction;
  const sent = findSentTokens(txReceipt?.logs, txParams.from).filter(({ address }) => isSameHex(address, txParams.to));
  // The relay takes its fee after the payment, which can be of the same size and go to the same address.
  const fee = findGasFeeToken(transaction);
  const feeIndex = sent.findLastIndex(
    ({ amount, to }) => isSameHex(to, fee?.recipient) && amount === BigInt(fee!.amount),
  );
  return sent.reduce((sum, { amount }, index) => (index === feeIndex ? sum : sum + amount), 0n);
}

const findSimulatedLoss = ({ simulationData, txParams }: TransactionMeta) =>
  simulationData?.tokenBalanceChanges.find(({ address, isDecrease }) => isDecrease && isSameHex(address, txParams.to));
