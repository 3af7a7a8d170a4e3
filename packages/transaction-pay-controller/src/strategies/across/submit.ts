/*
 * Prepares the calls of an Across quote and follows the deposit until the bridge reports how it
 * ended. The way first checks the quote's calls, then builds the steps, with any prepended calls
 * in front. Once there is a source hash, it goes to the poller, which turns each status answer
 * into an end and the hash that belongs to it. Both halves share the messenger and transaction
 * given when the way was made.
 */
import { createModuleLogger } from '@nembra/controller-host';
import { type Hex, toHex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { getPayStrategiesConfig } from '../../flags';
import { buildStepsRequest } from '../../payments/buildStepsRequest';
import { checkBeforeSending } from '../../payments/checkBeforeSending';
import { followClaim } from '../../payments/followClaim';
import { getPrependedCalls } from '../../payments/getPrependedCalls';
import type { Claim } from '../../payments/judgeClaim';
import type { StepsRequest } from '../../payments/paymentSteps';
import type { PaymentWay } from '../../payments/payOneByOne';
import type { PayStrategyResumeRequest, TransactionPayControllerMessenger, TransactionPayQuote } from '../../types';
import { projectLogger } from '../../utils/log';
import { fetchAcrossDepositStatus } from './acrossApi';
import { getAcrossDepositType, getAcrossOrderedTransactions } from './orderedTransactions';
import type { AcrossQuote } from './quotes';

const log = createModuleLogger(projectLogger, 'across-submit');

const POLLING_INTERVAL_MS = 2_000;
/**
 * Statuses are lowered before the lookup, so the entries here must be lower case too. A status in
 * no row, or none at all, counts as not ended.
 */
const ENDS: readonly { end: Claim['end']; statuses: readonly string[] }[] = [
  { end: 'arrived', statuses: ['completed', 'filled', 'success'] },
  { end: 'refunded', statuses: ['refund', 'refunded'] },
  { end: 'failed', statuses: ['error', 'failed'] },
];

export const createAcrossWay = ({
  messenger,
  signal,
  transaction,
}: Pick<PayStrategyResumeRequest, 'messenger' | 'signal' | 'transaction'>): PaymentWay<AcrossQuote> => ({
  prepare: async (quote) => {
    const calls = getAcrossOrderedTransactions({ quote: quote.original.quote });
    // This has to finish before the steps are built: if it rejects, no steps are returned.
    await checkBeforeSending(quote, calls, { messenger, service: 'across', transaction });
    return buildSteps(quote, transaction, messenger);
  },
  follow: (_, sourceHash, expectation) =>
    waitForAcrossCompletion(sourceHash, { expectation, messenger, signal, transactionId: transaction.id }),
});

/** The calls of a quote, after the paid transaction if that one delivers the money. */
async function buildSteps(
  quote: TransactionPayQuote<AcrossQuote>,
  transaction: TransactionMeta,
  messenger: TransactionPayControllerMessenger,
): Promise<StepsRequest> {
  const { original, request } = quote;
  const ordered = getAcrossOrderedTransactions({ quote: original.quote, swapType: getAcrossDepositType(transaction) });
  // Order matters: the prepended calls come first. A quoted call that names no value is given
  // zero.
  const calls = [
    ...(await getPrependedCalls(request, transaction, messenger)),
    ...ordered.map(({ data, to, type, value = '0' }) => ({ data, to, type, value: toHex(value) })),
  ];
  return buildStepsRequest({ calls, gas: original.nembra, messenger, quote });
}

/** Follows a deposit to its end, and returns the hash on the target chain. */
export async function waitForAcrossCompletion(
  depositTxnRef: Hex | undefined,
  context: Pick<Parameters<typeof followClaim>[0], 'expectation' | 'messenger' | 'signal' | 'transactionId'>,
): Promise<Hex> {
  // A missing hash rejects at once, before any polling.
  if (!depositTxnRef) throw new Error('Missing transaction hash');
  let attempt = 0;
  return followClaim({
    ...context,
    sourceHash: depositTxnRef,
    intervalMs: POLLING_INTERVAL_MS,
    ask: async () => {
      attempt += 1;
      const { apiBase } = getPayStrategiesConfig(context.messenger).across;
      const answer = await fetchAcrossDepositStatus(apiBase, depositTxnRef);
      const status = answer.status?.toLowerCase() ?? '';
      log('Polled Across status', { attempt, status, transactionHash: depositTxnRef });
      const end = ENDS.find(({ statuses }) => statuses.includes(status))?.end;
      if (!end) return undefined;
      const fill = answer.destinationTxHash ?? answer.fillTxnRef ?? answer.fillTxHash ?? answer.txHash;
      // A refund has its own transaction, which is preferred over the fill's. The other ends use
      // the fill.
      const hash = end === 'refunded' ? (answer.depositRefundTxnRef ?? fill) : fill;
      // If the answer names no hash, the deposit's own is used for hash while hashes stays empty,
      // so the two cases can be told apart.
      return {
        end,
        hash: hash ?? depositTxnRef,
        hashes: hash ? [hash] : [],
        message: `Across request failed with status: ${status}`,
      };
    },
  });
}
