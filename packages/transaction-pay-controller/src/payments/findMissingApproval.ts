import { isYoungerThan } from '@nembra/controller-host';
import { type Hex, isSameHex } from '@nembra/primitives';
import {
  isOnItsWay,
  readApproval,
  type TransactionMeta,
  TransactionStatus,
  withApprovalAmount,
} from '@nembra/transaction-controller';
import type { TransactionPayControllerMessenger, TransactionPayQuote } from '../types';
import { isApprovalCall } from '../utils/fitCallsToPayment';

/** Longer than a quote is used and a payment usually waits for its block. */
const LATELY_MS = 5 * 60_000;

/**
 * The approval that must come before the last call of a quote. When the provider wrote the quote, it may have seen the
 * allowance of an earlier payment, which uses it up.
 */
export function findMissingApproval(
  calls: readonly { to?: Hex; data?: Hex }[],
  { request, sourceAmount }: Pick<TransactionPayQuote, 'request' | 'sourceAmount'>,
  messenger: TransactionPayControllerMessenger,
): { data: Hex; to: Hex } | undefined {
  if (calls.some(({ data = '0x' }) => isApprovalCall({ data }))) return undefined;
  const { from, sourceChainId, sourceTokenAddress } = request;
  const target = calls.at(-1)?.to;
  // A transfer needs no allowance.
  if (isSameHex(target, sourceTokenAddress)) return undefined;
  const { transactions } = messenger.call('TransactionController:getState');
  const steps = transactions.filter(
    ({ chainId, paysFor, txParams }) => paysFor && chainId === sourceChainId && isSameHex(txParams.from, from),
  );
  const usesAllowance = ({ status, submittedTime = 0 }: TransactionMeta) =>
    isOnItsWay(status) || (status === TransactionStatus.confirmed && isYoungerThan(LATELY_MS, submittedTime));
  const deposits = steps.filter((step) => usesAllowance(step) && isSameHex(step.txParams.to, target));
  // The deposit of an earlier payment follows only once the wallet has seen the approval's block.
  const isDepositDue = ({ paysFor, txParams }: TransactionMeta) =>
    isSameHex(readApproval(txParams)?.spender, target) &&
    transactions.some(({ id, status }) => id === paysFor && isOnItsWay(status));
  const approval = steps.find(
    (step) =>
      isSameHex(readApproval(step.txParams)?.tokenAddress, sourceTokenAddress) &&
      (isDepositDue(step) || deposits.some(({ batchId }) => batchId === step.batchId)),
  );
  const { data, to } = approval?.txParams ?? {};
  return data && to && { data: withApprovalAmount(data, BigInt(sourceAmount.raw)), to };
}
