import { type Hex, isSameHex, toHex } from '@nembra/primitives';
import {
  isOnItsWay,
  type NestedTransaction,
  readApproval,
  TransactionType,
  withApprovalAmount,
} from '@nembra/transaction-controller';
import type { SourceCost } from '../gas/calculateSourceCost';
import type { TransactionPayControllerMessenger, TransactionPayQuote } from '../types';
import { isApprovalCall } from '../utils/fitCallsToPayment';
import { getNetworkClientId } from '../utils/rpc';
import type { StepsRequest } from './paymentSteps';

/** The gas settings that a quote's cost was calculated with. */
export type QuotedGas = Pick<SourceCost, 'gasLimits' | 'is7702'> & {
  maxFeePerGas: string;
  maxPriorityFeePerGas?: string;
};

export const toQuotedGas = ({ gasLimits, is7702, prices }: SourceCost): QuotedGas => ({
  gasLimits,
  is7702,
  maxFeePerGas: prices.maxFeePerGas,
  ...(prices.maxPriorityFeePerGas && { maxPriorityFeePerGas: prices.maxPriorityFeePerGas }),
});

/** Builds the calls of a quote with the gas limits and prices that the user was shown, so that it cannot cost more. */
export function buildStepsRequest({
  calls,
  gas: { gasLimits, is7702, maxFeePerGas, maxPriorityFeePerGas },
  messenger,
  quote: { fees, request, sourceAmount },
}: {
  calls: readonly NestedTransaction[];
  gas: QuotedGas;
  messenger: TransactionPayControllerMessenger;
  quote: Pick<TransactionPayQuote, 'fees' | 'request' | 'sourceAmount'>;
}): StepsRequest {
  const { from, sourceChainId, sourceTokenAddress } = request;
  const prices = maxPriorityFeePerGas
    ? { maxFeePerGas: toHex(maxFeePerGas), maxPriorityFeePerGas: toHex(maxPriorityFeePerGas) }
    : {};
  const transactions: StepsRequest['transactions'] = calls.map(({ data, to, type, value }, index) => {
    const limit = is7702 ? undefined : gasLimits[index];
    return { type, params: { data, to, value, ...prices, ...(limit && { gas: toHex(limit) }) } };
  });
  const approval = is7702 ? undefined : findMissingApproval(calls, request, messenger);
  if (approval) {
    const data = withApprovalAmount(approval.data, BigInt(sourceAmount.raw));
    const call = { type: TransactionType.tokenMethodApprove, params: { ...approval, data, ...prices } };
    transactions.splice(-1, 0, call);
  }
  return {
    from,
    networkClientId: getNetworkClientId(messenger, sourceChainId),
    disable7702: !is7702,
    disableHook: is7702,
    disableSequential: is7702,
    gasFeeToken: fees.isSourceGasFeeToken ? sourceTokenAddress : undefined,
    gasFeeTokenLimit: fees.isSourceGasFeeToken ? toHex(fees.sourceNetwork.max.raw) : undefined,
    gasLimit7702: is7702 && gasLimits[0] ? toHex(gasLimits[0]) : undefined,
    overwriteUpgrade: true,
    transactions,
  };
}

/**
 * Finds the approval of an earlier payment that waits for its block. The provider has seen that allowance and asks for
 * no other, but the earlier payment uses it up.
 */
function findMissingApproval(
  calls: readonly NestedTransaction[],
  { from, sourceChainId, sourceTokenAddress }: TransactionPayQuote['request'],
  messenger: TransactionPayControllerMessenger,
): { data: Hex; to: Hex } | undefined {
  if (calls.some(({ data = '0x' }) => isApprovalCall({ data }))) return undefined;
  const { transactions } = messenger.call('TransactionController:getState');
  const steps = transactions.filter(
    ({ chainId, paysFor, txParams }) => paysFor && chainId === sourceChainId && isSameHex(txParams.from, from),
  );
  const waiting = steps.filter(
    ({ status, txParams }) => isOnItsWay(status) && isSameHex(txParams.to, calls.at(-1)?.to),
  );
  const approval = steps.find(
    ({ batchId, txParams }) =>
      isSameHex(readApproval(txParams)?.tokenAddress, sourceTokenAddress) &&
      waiting.some((deposit) => deposit.batchId === batchId),
  );
  const { data, to } = approval?.txParams ?? {};
  return data && to && { data, to };
}
