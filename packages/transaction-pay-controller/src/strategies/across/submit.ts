import { createModuleLogger } from '@nembra/controller-host';
import { type Hex, toHex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { getPayStrategiesConfig } from '../../flags';
import { buildStepsRequest } from '../../payments/buildStepsRequest';
import { PayError, PaymentRefundedError } from '../../payments/errors';
import { followPayment } from '../../payments/followPayment';
import { getPrependedCalls } from '../../payments/getPrependedCalls';
import type { StepsRequest } from '../../payments/paymentSteps';
import type { PaymentWay } from '../../payments/payOneByOne';
import { validateSourceBalance } from '../../payments/validateSourceBalance';
import type { PayStrategyResumeRequest, TransactionPayControllerMessenger, TransactionPayQuote } from '../../types';
import { projectLogger } from '../../utils/log';
import { tryOnceMore } from '../../utils/tryPayment';
import { fetchAcrossDepositStatus } from './acrossApi';
import { getAcrossDepositType, getAcrossOrderedTransactions } from './orderedTransactions';
import type { AcrossQuote } from './quotes';

const log = createModuleLogger(projectLogger, 'across-submit');

const POLLING_INTERVAL_MS = 2_000;
const COMPLETED_STATUSES = ['completed', 'filled', 'success'];
const REFUND_STATUSES = ['refund', 'refunded'];
const FAILED_STATUSES = ['error', 'failed'];

export const createAcrossWay = ({
  messenger,
  signal,
  transaction,
}: Pick<PayStrategyResumeRequest, 'messenger' | 'signal' | 'transaction'>): PaymentWay<AcrossQuote> => ({
  prepare: async (quote) => {
    const { isPostQuote, paymentOverride } = quote.request;
    if (!isPostQuote && !paymentOverride) await validateSourceBalance(quote, messenger, 'across');
    const { original, request, sourceAmount: paid } = quote;
    const calls = getAcrossOrderedTransactions({ quote: original.quote });
    await tryOnceMore({ calls, messenger, paid, request, service: 'across', transaction });
    return buildSteps(quote, transaction, messenger);
  },
  follow: (_, sourceHash) => waitForAcrossCompletion(sourceHash, messenger, signal),
});

/** The calls of a quote, with the paid transaction in front where that delivers the money. */
async function buildSteps(
  quote: TransactionPayQuote<AcrossQuote>,
  transaction: TransactionMeta,
  messenger: TransactionPayControllerMessenger,
): Promise<StepsRequest> {
  const { original, request } = quote;
  const ordered = getAcrossOrderedTransactions({ quote: original.quote, swapType: getAcrossDepositType(transaction) });
  const calls = [
    ...(await getPrependedCalls(request, transaction, messenger)),
    ...ordered.map(({ data, to, type, value = '0' }) => ({ data, to, type, value: toHex(value) })),
  ];
  return buildStepsRequest({ calls, gas: original.nembra, messenger, quote });
}

/** Follows a deposit until the service tells of its end, and gives the hash on the target chain. */
export async function waitForAcrossCompletion(
  depositTxnRef: Hex | undefined,
  messenger: TransactionPayControllerMessenger,
  signal: AbortSignal,
): Promise<Hex> {
  if (!depositTxnRef) throw new Error('Missing transaction hash');
  let attempt = 0;
  return followPayment({
    signal,
    intervalMs: POLLING_INTERVAL_MS,
    ask: async () => {
      attempt += 1;
      const { apiBase } = getPayStrategiesConfig(messenger).across;
      const answer = await fetchAcrossDepositStatus(apiBase, depositTxnRef);
      const status = answer.status?.toLowerCase() ?? '';
      log('Polled Across status', { attempt, status, transactionHash: depositTxnRef });
      const message = `Across request failed with status: ${status}`;
      if (REFUND_STATUSES.includes(status)) throw new PaymentRefundedError(message);
      if (FAILED_STATUSES.includes(status)) throw new PayError(message, 'failed');
      if (!COMPLETED_STATUSES.includes(status)) return undefined;
      return answer.destinationTxHash ?? answer.fillTxnRef ?? answer.fillTxHash ?? answer.txHash ?? depositTxnRef;
    },
  });
}
