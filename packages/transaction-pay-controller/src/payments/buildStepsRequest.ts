import { toHex } from '@nembra/primitives';
import { type NestedTransaction, TransactionType } from '@nembra/transaction-controller';
import type { SourceCost } from '../gas/calculateSourceCost';
import type { TransactionPayControllerMessenger, TransactionPayQuote } from '../types';
import { getNetworkClientId } from '../utils/rpc';
import { findMissingApproval } from './findMissingApproval';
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
  quote,
}: {
  calls: readonly NestedTransaction[];
  gas: QuotedGas;
  messenger: TransactionPayControllerMessenger;
  quote: Pick<TransactionPayQuote, 'fees' | 'request' | 'sourceAmount'>;
}): StepsRequest {
  const { fees, request } = quote;
  const { from, sourceChainId, sourceTokenAddress } = request;
  const prices = maxPriorityFeePerGas
    ? { maxFeePerGas: toHex(maxFeePerGas), maxPriorityFeePerGas: toHex(maxPriorityFeePerGas) }
    : {};
  const transactions: StepsRequest['transactions'] = calls.map(({ data, to, type, value }, index) => {
    const limit = is7702 ? undefined : gasLimits[index];
    return { type, params: { data, to, value, ...prices, ...(limit && { gas: toHex(limit) }) } };
  });
  const approval = findMissingApproval(calls, quote, messenger);
  if (approval) {
    transactions.splice(-1, 0, { type: TransactionType.tokenMethodApprove, params: { ...approval, ...prices } });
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
