import { type Hex, toHex } from '@nembra/primitives';
import {
  isRelayRefusal,
  type SmartTransactionFee,
  type SmartTransactionFees,
  type TradeTransaction,
} from '@nembra/smart-transactions-controller';
import {
  type PublishBatchRequest,
  type PublishBatchResult,
  type PublishHookResult,
  type RelaySubmission,
  type TransactionMeta,
  type TransactionParams,
  TransactionType,
} from '@nembra/transaction-controller';
import { keccak256 } from 'viem';
import { RAMPS_SEND } from '~/constants/origins';
import type { SmartTransactionsFeatureFlags } from '~/selectors/smartTransactionsController';
import { asksForEachSignature } from '~/util/address';
import { AppLogger } from '~/util/logger';
import { isLegacyTransaction } from '~/util/transactions';
import type { SmartTransactionsView, TransactionControllerView } from './facades';
import { followSmartTransaction } from './followSmartTransaction';
import { showSmartTransactionStatus } from './showSmartTransactionStatus';
import type { PublishHooksMessenger } from './types';

const TAG = 'STX publishHook';
const DEFAULT_INTERVAL_MS = 1_000;
export const FALLBACK_STX_MAX_DEADLINE_SEC = 150;
const LEAST_GAS = 21_000;

export type SmartTransactionHookRequest = {
  controllerMessenger: PublishHooksMessenger;
  /** The relay's answer to `getFeeQuestion`, if it was asked before. */
  earlyFees?: Promise<SmartTransactionFees | undefined>;
  featureFlags: SmartTransactionsFeatureFlags;
  shouldUseSmartTransaction: boolean;
  signal: AbortSignal;
  smartTransactionsController: SmartTransactionsView;
  transactionController: TransactionControllerView;
  /** For a batch, its last transaction. */
  transactionMeta: TransactionMeta;
  transactions?: PublishBatchRequest['transactions'];
};

/** What the relay is asked before it gets a transaction, or undefined if it never gets this one. */
export function getFeeQuestion(transactionMeta: TransactionMeta): TradeTransaction | undefined {
  const { chainId, origin, txParams } = transactionMeta;
  const { from, to, value, data, gas } = txParams;
  // The user would be asked to sign each variant of a payment that they have already signed.
  const isForNode = origin === RAMPS_SEND || isLegacyTransaction(transactionMeta) || asksForEachSignature(from);
  return isForNode ? undefined : { from, to, value, data, gas, chainId };
}

/** Publishes one transaction, or the signed calls of a batch, through the relay. Create one for each request. */
export class SmartTransactionHook {
  readonly #request: SmartTransactionHookRequest;

  constructor(request: SmartTransactionHookRequest) {
    this.#request = request;
  }

  /** Resolves without a hash if the transaction is to be published in the ordinary way. */
  async submit(): Promise<PublishHookResult> {
    const { earlyFees, shouldUseSmartTransaction, smartTransactionsController, transactionMeta } = this.#request;
    const { id, txParams, type } = transactionMeta;
    AppLogger.log(TAG, 'shouldUseSmartTransaction', shouldUseSmartTransaction);
    const question = getFeeQuestion(transactionMeta);
    if (!shouldUseSmartTransaction || !question) return undefined;
    AppLogger.log(TAG, 'Started submit hook', id, 'transactionMeta.type', type);

    const quote = await (earlyFees ?? smartTransactionsController.getFees(question).catch(() => undefined));
    // The relay could ask for any fee. Nothing above the approved fee is signed.
    const fees = quote?.tradeTxFees.fees.filter((fee) => isApproved(fee, txParams)) ?? [];
    if (fees.length === 0) return undefined;

    try {
      this.#setInterval();
      const variants = await this.#sign(fees.map((fee) => withFee(txParams, fee)));
      const cancellations = await this.#sign([toCancellation(withCancellationFee(txParams, fees))]);
      const hashes = [transactionMeta.hash, ...variants.map((raw) => keccak256(raw))].filter(
        (hash) => hash !== undefined,
      );
      const submission: RelaySubmission = { by: 'smartTransaction', time: Date.now(), hashes, cancellations };
      const relay = await this.#submit({ submissions: [{ id, submission }], signed: [variants] });
      const transactionHash = await this.#follow({ ...transactionMeta, relay });
      return transactionHash ? { transactionHash } : undefined;
    } catch (error) {
      AppLogger.error(error, `${TAG} Error in smart transaction publish hook`);
      throw error;
    }
  }

  async submitBatch(): Promise<PublishBatchResult> {
    const { shouldUseSmartTransaction, transactionMeta, transactions } = this.#request;
    if (!shouldUseSmartTransaction) throw new Error(`${TAG}: Smart Transaction is required for batch submissions`);
    if (!transactions?.length) throw new Error(`${TAG}: A list of transactions are required for batch submissions`);
    AppLogger.log(TAG, 'Started submit batch hook', 'Transaction IDs:', transactions.map(({ id }) => id).join(', '));

    try {
      this.#setInterval();
      const time = Date.now();
      const cancellations: Hex[] = [];
      // Where the user is asked for each signature, only the payments are signed, not their cancellations.
      for (const { params } of asksForEachSignature(transactionMeta.txParams.from) ? [] : transactions) {
        cancellations.push(...(await this.#sign([toCancellation(params)])));
      }
      const submissions = transactions.map(({ id, signedTx }) => ({
        id,
        submission: {
          by: 'smartTransaction',
          time,
          hashes: [keccak256(signedTx)],
          cancellations,
        } satisfies RelaySubmission,
      }));
      const relay = await this.#submit({ submissions, signed: transactions.map(({ signedTx }) => [signedTx]) });
      const lastHash = await this.#follow({ ...transactionMeta, relay });
      if (!lastHash) return undefined;
      return { results: submissions.map(({ submission }) => ({ transactionHash: submission.hashes[0]! })) };
    } catch (error) {
      AppLogger.error(error, `${TAG} Error in smart transaction publish batch hook`);
      throw error;
    }
  }

  /**
   * Stores the submission before it is sent: once the relay has it, it may publish it even if the answer is lost or
   * the app is killed.
   */
  async #submit({
    submissions,
    signed,
  }: {
    submissions: { id: string; submission: RelaySubmission }[];
    signed: Hex[][];
  }): Promise<RelaySubmission> {
    const { controllerMessenger, smartTransactionsController, transactionMeta } = this.#request;
    const note = (change: Partial<RelaySubmission>) =>
      Promise.all(
        submissions.map(({ id, submission }) =>
          controllerMessenger.call('TransactionController:noteRelaySubmission', id, { ...submission, ...change }),
        ),
      );
    await note({});
    const answer: Pick<RelaySubmission, 'isRefused' | 'uuid'> = await smartTransactionsController
      .submitSignedTransactions({
        chainId: transactionMeta.chainId,
        signedTransactions: signed,
        signedCanceledTransaction: submissions.length === 1 ? submissions[0]?.submission.cancellations?.[0] : undefined,
        transactionIds: submissions.map(({ id }) => id),
      })
      .then(
        ({ uuid }) => ({ uuid }),
        (error) => {
          AppLogger.log(TAG, 'No good answer to the submission', String(error));
          // A transaction that does not pay its own gas can only be sent by this relay.
          const isRefused = isRelayRefusal(error) && transactionMeta.type === TransactionType.gasPayment;
          return isRefused ? { isRefused } : {};
        },
      );
    const handedOver = { isHandedOver: true, ...answer };
    // The disk may be full. If this counted as a failure, the user would pay again.
    await note(handedOver).catch((error) =>
      AppLogger.error(error, `${TAG} A payment is on its way, and its record does not say so`),
    );
    if (answer.uuid) showSmartTransactionStatus(this.#request, answer.uuid);
    return { ...submissions.at(-1)!.submission, ...handedOver };
  }

  #follow(transactionMeta: TransactionMeta): Promise<Hex | undefined> {
    const { controllerMessenger: messenger, featureFlags, signal } = this.#request;
    const { maxDeadline = FALLBACK_STX_MAX_DEADLINE_SEC } = featureFlags;
    const { networkClientId, relay } = transactionMeta;
    // If the relay has refused or not answered, there is nothing to wait for.
    const maxDeadlineMs = relay?.uuid ? maxDeadline * 1000 : 0;
    return followSmartTransaction(transactionMeta, { messenger, networkClientId, signal, maxDeadlineMs });
  }

  #setInterval(): void {
    const { featureFlags, smartTransactionsController } = this.#request;
    const { batchStatusPollingInterval = DEFAULT_INTERVAL_MS } = featureFlags;
    if (batchStatusPollingInterval) smartTransactionsController.setStatusRefreshInterval(batchStatusPollingInterval);
  }

  async #sign(list: TransactionParams[]): Promise<Hex[]> {
    const { transactionController, transactionMeta } = this.#request;
    const transactions = list.map((params) => ({ ...params, chainId: params.chainId ?? transactionMeta.chainId }));
    const signed = await transactionController.approveTransactionsWithSameNonce(transactions, { hasNonce: true });
    // An empty text means that the same set is already being signed.
    if (typeof signed === 'string') throw new Error('The transaction is already being signed');
    return signed as Hex[];
  }
}

export function submitBatchSmartTransactionHook(request: SmartTransactionHookRequest): Promise<PublishBatchResult> {
  return new SmartTransactionHook(request).submitBatch();
}

function isApproved({ maxFeePerGas, maxPriorityFeePerGas }: SmartTransactionFee, txParams: TransactionParams): boolean {
  // With a tip above the whole fee, the transaction cannot be signed.
  const isValid = BigInt(maxPriorityFeePerGas) <= BigInt(maxFeePerGas);
  return isValid && BigInt(maxFeePerGas) <= BigInt(txParams.maxFeePerGas ?? 0);
}

/**
 * Sets the approved fee, with the highest tip of all variants. With a fee that the relay has quoted too low, no node
 * would accept the cancellation, and the payment could never be stopped.
 */
function withCancellationFee(txParams: TransactionParams, fees: SmartTransactionFee[]): TransactionParams {
  const tips = [txParams, ...fees].map(({ maxPriorityFeePerGas = 0 }) => BigInt(maxPriorityFeePerGas));
  const highest = tips.sort((left, right) => Number(left - right)).at(-1)!;
  return { ...txParams, maxPriorityFeePerGas: toHex(highest) };
}

function withFee(txParams: TransactionParams, { maxFeePerGas, maxPriorityFeePerGas }: SmartTransactionFee) {
  return {
    ...txParams,
    maxFeePerGas: toHex(BigInt(maxFeePerGas)),
    maxPriorityFeePerGas: toHex(BigInt(maxPriorityFeePerGas)),
  };
}

/** Returns a payment of zero to the account itself, with the same nonce and price. */
function toCancellation({ authorizationList: _list, ...params }: TransactionParams): TransactionParams {
  return {
    ...params,
    type: params.maxFeePerGas ? '0x2' : '0x0',
    gas: toHex(LEAST_GAS),
    gasLimit: undefined,
    to: params.from,
    value: '0x0',
    data: '0x',
  };
}
