import type { AddResult } from '@nembra/approval-controller';
import { isYoungerThan, Poller, type TraceSpan, wait, withTimeLimit } from '@nembra/controller-host';
import type { NetworkClient } from '@nembra/network-controller';
import {
  ApprovalType,
  type Hex,
  isClearedRequest,
  isSameHex,
  isUserRejection,
  type Json,
  ORIGIN_NEMBRA,
  providerErrors,
  toHex,
} from '@nembra/primitives';
import { serializeTransaction } from 'viem';
import { addTransactionBatch } from './batch/addTransactionBatch';
import { BatchStoppedError, checkCallPrice } from './batch/checkCall';
import { CANCEL_RATE, isFinalStatus, SPEED_UP_RATE } from './constants';
import { signAuthorizationList } from './eip7702/authorizations';
import { isBatchData } from './eip7702/batchData';
import { isAccountUpgradedToEIP7702 } from './eip7702/delegation';
import { generateDappSuggestedGasFees } from './gas/updateGasFees';
import { NoLongerDueError } from './NoLongerDueError';
import type { TransactionControllerOptions } from './options';
import { NonceTracker } from './pending/NonceTracker';
import { PaymentQueue } from './pending/PaymentQueue';
import { PendingTransactionTracker } from './pending/PendingTransactionTracker';
import {
  findReceipt,
  getConfirmedNonce,
  getPendingNonce,
  getReceipt,
  hasReverted,
  isBlockUndone,
} from './pending/receipts';
import { isAlreadyConfirmedError, isTransactionKnown, sendRawTransaction } from './pending/sendRawTransaction';
import { TrackingService } from './pending/TrackingService';
import { createReplacement, type ReplacementGasValues, toCancelParams } from './replacement';
import { updatePostTransactionBalance, updateSwapsTransaction } from './swaps';
import { TransactionGas } from './TransactionGas';
import {
  type AddTransactionOptions,
  type AddTransactionResult,
  type CallCost,
  type NonceLock,
  type PublishHook,
  type RelaySubmission,
  type TransactionBatchMeta,
  type TransactionBatchRequest,
  type TransactionMeta,
  type TransactionParams,
  type TransactionReceipt,
  TransactionStatus,
  TransactionType,
} from './types';
import { createId } from './utils/createId';
import { messageOf, normalizeTransactionError } from './utils/errors';
import { projectLogger } from './utils/log';
import { getBalance, getChainId, getNetworkClient, getNetworkClientId } from './utils/network';
import { normalizeTransactionParams, validateExternalRequest, validateTransactionParams } from './utils/params';
import { determineTransactionType } from './utils/transactionType';
import {
  getEnvelopeType,
  getTransactionHash,
  signTransactionParams,
  toTypedTransaction,
} from './utils/typedTransaction';

type ProcessOptions = {
  actionId?: string;
  lookAgain?: (transactionId: string) => Promise<void>;
  publishHook?: PublishHook;
  requireApproval?: boolean;
  traceContext?: TraceSpan;
};

type Turn = {
  /** Whether the publish hook signs the transaction, which then needs no nonce. */
  isSignedLater: boolean | Promise<boolean>;
  isDueOnce: boolean;
  /** Whether the user was asked, perhaps long ago. */
  wasAsked?: boolean;
};

type ReplacementRequest = {
  transactionId: string;
  gasValues?: ReplacementGasValues;
  estimatedBaseFee?: string;
  actionId?: string;
  label: 'cancel' | 'speed up';
  rate: number;
  transactionType: TransactionType;
  prepareTransactionParams?: (params: TransactionParams) => TransactionParams;
  afterSubmit: (transactionMeta: TransactionMeta) => void;
};

type ReplacementOptions = { estimatedBaseFee?: string; actionId?: string };

const UNSETTLED_STATUSES: readonly TransactionStatus[] = [TransactionStatus.approved, TransactionStatus.signed];

const UNDER_WAY_STATUSES: readonly TransactionStatus[] = [TransactionStatus.signed, TransactionStatus.submitted];

const ENDED_WITHOUT_EFFECT: readonly TransactionStatus[] = [TransactionStatus.failed, TransactionStatus.dropped];

const LOOKS_FOR_A_TRACE = 3;
const SETTLE_DELAY_MS = 2_000;
const LONGEST_SETTLE_DELAY_MS = 60_000;
const REVISION_DELAY_MS = 60_000;
/** A block is final below this many others. The checks are limited, since a chain may stop making blocks. */
const SETTLED_DEPTH = 12;
const LOOKS_AT_A_BLOCK = 10;
/** Every chain makes the blocks that settle a transaction within this time. */
const UNSETTLED_FOR_MS = 3_600_000;
const REVISED_FOR_MS = 24 * 3_600_000;
const LOOK_EVERY_MS = 10_000;
const LONGEST_LOOK_MS = 20_000;
const NODE_LAG_MS = 2_000;
/** A payment that could not be sent must not leave after its sender has forgotten it. */
const LATEST_RESEND_MS = 10 * 60_000;
/** Nodes forget a payment whose fee is too low, but only after days. It may be sent again for longer. */
const LATEST_RESEND_OF_FORGOTTEN_MS = 14 * 24 * 3_600_000;

/**
 * Takes a transaction from the request to its end on the chain: estimates its cost, asks the user, signs, publishes
 * and follows it. Each step is on disk before the next one that cannot be undone.
 */
export class TransactionController extends TransactionGas {
  readonly #disableSwaps: boolean;
  readonly #flush: () => Promise<void>;
  readonly #tracking: TrackingService;
  readonly #queue: PaymentQueue;
  /** The unsigned first transactions of the running same-nonce approvals. */
  readonly #approvingSameNonce = new Set<Hex>();
  /** The ids of all batches since the start, also of rejected ones and of those that have stored nothing yet. */
  readonly #batchIds = new Set<string>();
  /** The chain, sender and nonce of each transaction that is being sped up or cancelled. */
  readonly #replacing = new Set<string>();
  readonly #signingAborts = new Map<string, (error: Error) => void>();
  /** By transaction id: resolves the approval's result callbacks once a relay has the payment. */
  readonly #handOvers = new Map<string, () => void>();
  /**
   * By transaction id: how often each recently mined transaction was checked, since the chain may still undo its
   * block.
   */
  readonly #justMined = new Map<string, number>();
  /** The ids of transactions that were cancelled between the approval and the signature. */
  readonly #withdrawn = new Set<string>();
  /** The ids of transactions that an earlier run of the app left unfinished. */
  readonly #leftovers: readonly string[];
  #isDestroyed = false;
  #revisionTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(options: TransactionControllerOptions) {
    super(options);
    const { messenger, disableSwaps = false, flush = async () => {} } = options;
    this.#disableSwaps = disableSwaps;
    this.#flush = flush;
    this.#leftovers = this.state.transactions
      .filter(({ status }) => status === TransactionStatus.unapproved || UNSETTLED_STATUSES.includes(status))
      .map(({ id }) => id);
    this.#tracking = new TrackingService({
      createNonceTracker: (chainId) => this.#createNonceTracker(chainId),
      createPendingTransactionTracker: (network) => this.#createPendingTransactionTracker(network),
      getPendingTransactions: () =>
        this.state.transactions.filter(({ status }) => status === TransactionStatus.submitted),
      messenger,
    });
    this.#queue = new PaymentQueue({
      getTransactions: () => this.state.transactions,
      messenger,
      reserveNonce: ({ address, chainId, networkClientId }, options) =>
        this.#tracking.getNonceTracker(chainId).getNonceLock(address, networkClientId, options),
    });
    messenger.registerMethodActionHandlers(this, [
      'addTransaction',
      'addTransactionBatch',
      'approveTransactionsWithSameNonce',
      'estimateGas',
      'estimateGasBatch',
      'estimateGasFee',
      'failTransaction',
      'getGasFeeTokens',
      'getLayer1GasFee',
      'getNonceLock',
      'getTransactions',
      'isAtomicBatchSupported',
      'noteRelaySubmission',
      'updateTransaction',
      'wipeTransactions',
    ]);
    messenger.subscribe('NetworkController:stateChange', () => this.#tracking.trackPendingTransactions());
    messenger.subscribe('AccountActivityService:transactionUpdated', () => this.#tracking.checkPendingTransactions());
  }

  /**
   * Settles what an earlier run left unfinished and follows pending transactions. Call it once, when the networks are
   * loaded.
   */
  init(): void {
    this.#failIncompleteTransactions();
    for (const id of this.#leftovers) {
      // The app has restarted, so the dapp that asked no longer waits for an answer.
      if (this.getTransaction(id)?.status === TransactionStatus.unapproved) this.#rejectTransaction(id);
    }
    this.#stopLeftBatches();
    const isComplete = ({ isIntentComplete, status }: TransactionMeta) =>
      isIntentComplete && status === TransactionStatus.submitted;
    for (const transaction of this.state.transactions.filter(isComplete)) this.#confirmComplete(transaction);
    for (const { id, submittedTime = 0, txReceipt } of this.state.transactions) {
      if (txReceipt && isYoungerThan(UNSETTLED_FOR_MS, submittedTime)) this.#justMined.set(id, 0);
    }
    this.#tracking.trackPendingTransactions();
    void this.#reviseOutcomes();
  }

  override destroy(): void {
    this.#isDestroyed = true;
    clearTimeout(this.#revisionTimer);
    this.#tracking.stop();
    this.hooks.stop?.();
    this.gasFeePoller.stop();
    super.destroy();
  }

  /** Stores a new transaction and starts its approval. `result` resolves to the hash once it is published. */
  async addTransaction(params: TransactionParams, options: AddTransactionOptions): Promise<AddTransactionResult> {
    if (!options.isInternal) validateExternalRequest(normalizeTransactionParams(params), options.origin);
    return this.#addTransaction(params, options);
  }

  async #addTransaction(
    params: TransactionParams,
    options: AddTransactionOptions,
    cost?: CallCost,
  ): Promise<AddTransactionResult> {
    const { messenger } = this;
    const { isStateOnly, networkClientId, requireApproval = true, swaps = {}, traceContext } = options;
    const chainId = getChainId({ messenger, networkClientId });
    const txParams = normalizeTransactionParams(params);
    validateTransactionParams(txParams, chainId);
    const type = options.type ?? (await determineTransactionType(txParams, { messenger, networkClientId }));

    const newTransaction = createRecord({ txParams, chainId, type, options });
    if (!isStateOnly) {
      if (cost) applyCost(newTransaction, cost);
      else await this.updateGasProperties(newTransaction, { traceContext });
      newTransaction.txParams.type = getEnvelopeType(newTransaction.txParams);
    }
    const transactionMeta = updateSwapsTransaction(newTransaction, type, swaps, {
      isSwapsDisabled: this.#disableSwaps,
      cancelTransaction: (transactionId) => this.#rejectTransaction(transactionId),
      messenger,
    });
    this.addTransactionRecord(transactionMeta);
    if (isStateOnly) return { transactionMeta, result: this.waitForEnd(transactionMeta.id) };

    this.updateSimulationData(transactionMeta).catch((error) => projectLogger('Error during simulation', error));
    const feeTokens = this.updateGasFeeTokens(transactionMeta.id);
    // Without the token's price, the fee could not be paid in the token.
    if (options.gasFeeToken && !requireApproval) {
      await feeTokens;
      this.#checkFeeInToken(transactionMeta.id, options);
    }
    if (requireApproval) {
      if (transactionMeta.dappSuggestedGasFees?.gas) {
        this.tryGasLimitOfDapp(transactionMeta.id).catch((error) => projectLogger('Error during the trial', error));
      }
      this.gasFeePoller.start();
      messenger.publish('TransactionController:unapprovedTransactionAdded', transactionMeta);
    }
    const result = this.#processTransaction(transactionMeta, { ...options, requireApproval });
    // A caller may ignore `result`: the record shows the failure, and an unhandled rejection would only be noise.
    result.catch(() => {});
    return { transactionMeta, result };
  }

  /** Checks the relay's new price against the approved limit, since the user is not asked again. */
  #checkFeeInToken(transactionId: string, { gasFeeToken, gasFeeTokenLimit }: AddTransactionOptions): void {
    const { gasFeeTokens = [] } = this.getTransactionOrThrow(transactionId);
    const fee = gasFeeTokens.find(({ tokenAddress }) => isSameHex(tokenAddress, gasFeeToken));
    if (!fee || gasFeeTokenLimit === undefined || BigInt(fee.amount) <= BigInt(gasFeeTokenLimit)) return;
    this.#rejectTransaction(transactionId);
    throw new Error('The fee is higher than it was shown');
  }

  async addTransactionBatch(request: TransactionBatchRequest): Promise<{ batchId: Hex }> {
    const { canPublishBatch = async () => true, publishBatch } = this.hooks;
    // The other calls are published together with the signed one, so they must not wait for the node's answer to it.
    for (const { existingTransaction } of request.transactions) {
      if (existingTransaction) this.#queue.noteAnswer(existingTransaction.id);
    }
    const isTaken = publishBatch !== undefined && (await canPublishBatch(request));
    return addTransactionBatch({
      addTransaction: (params, options, cost) => this.#addTransaction(params, options, cost),
      claimBatchId: (batchId) => this.#claimBatchId(batchId, request),
      estimateGas: (params, networkClientId) => this.estimateGas(params, networkClientId),
      getGasFeeEstimates: this.getGasFeeEstimates,
      getSimulationConfig: this.getSimulationConfig,
      getTransaction: this.getTransaction,
      isSimulationEnabled: this.isSimulationEnabled,
      messenger: this.messenger,
      publicKeyEIP7702: this.publicKeyEIP7702,
      publishBatchHook: isTaken ? publishBatch : undefined,
      request,
      stopBatch: (batchId, error) => this.#stopBatch(batchId, error),
      signTransaction: async ({ id, txParams: { nonce } }) => {
        await this.#signTransaction(id, nonce);
        await this.#flush();
        return this.getTransaction(id)?.rawTx;
      },
      updateBatches: (change) => this.#updateBatches(change),
      updateGasProperties: (transactionMeta) => this.updateGasProperties(transactionMeta),
      updateTransaction: (transactionId, change) =>
        this.updateTransactionInternal({ transactionId }, (draft) => {
          change(draft);
        }),
    });
  }

  /** Removes a batch that has stopped. Call it when the user has read about it. */
  forgetStoppedBatch(batchId: Hex): void {
    this.#updateBatches((batches) => batches.filter(({ id, hasStopped }) => id !== batchId || !hasStopped));
  }

  /**
   * Removes an unsigned transaction as if the user had rejected it, and rejects its `result`. A signed one may have
   * been sent, so it stays.
   */
  cancelTransaction(transactionId: string): void {
    const { isAwaitingSigner, status } = this.getTransaction(transactionId) ?? {};
    if (status === TransactionStatus.unapproved || isAwaitingSigner) this.#rejectTransaction(transactionId);
    else if (status === TransactionStatus.approved) {
      this.#withdrawn.add(transactionId);
      this.#signingAborts.get(transactionId)?.(providerErrors.userRejectedRequest());
    }
  }

  /** Replaces a published transaction with a payment to oneself. */
  stopTransaction(
    transactionId: string,
    gasValues?: ReplacementGasValues,
    { estimatedBaseFee, actionId }: ReplacementOptions = {},
  ): Promise<void> {
    return this.#retryTransaction({
      transactionId,
      gasValues,
      estimatedBaseFee,
      actionId,
      label: 'cancel',
      rate: CANCEL_RATE,
      transactionType: TransactionType.cancel,
      prepareTransactionParams: toCancelParams,
      afterSubmit: (transactionMeta) => this.publishFinished(transactionMeta),
    });
  }

  /** Publishes a transaction again at a higher price. */
  speedUpTransaction(
    transactionId: string,
    gasValues?: ReplacementGasValues,
    { estimatedBaseFee, actionId }: ReplacementOptions = {},
  ): Promise<void> {
    const isCancel = this.getTransaction(transactionId)?.type === TransactionType.cancel;
    return this.#retryTransaction({
      transactionId,
      gasValues,
      estimatedBaseFee,
      actionId,
      label: 'speed up',
      rate: SPEED_UP_RATE,
      // The faster form of a cancel must keep its type, or it would be shown as the payment.
      transactionType: isCancel ? TransactionType.cancel : TransactionType.retry,
      afterSubmit: (transactionMeta) =>
        this.messenger.publish('TransactionController:speedupTransactionAdded', transactionMeta),
    });
  }

  /** Signs several forms of one transaction with one nonce, so that the chain can take only one of them. */
  async approveTransactionsWithSameNonce(
    transactions: (TransactionParams & { chainId: Hex })[] = [],
    { hasNonce }: { hasNonce?: boolean } = {},
  ): Promise<string | string[]> {
    projectLogger('Approving transactions with same nonce', transactions);
    const [first] = transactions;
    if (!first) return '';
    const networkClientId = getNetworkClientId({ messenger: this.messenger, chainId: first.chainId });
    const key = serializeTransaction(toTypedTransaction(normalizeTransactionParams(first), first.chainId));
    if (this.#approvingSameNonce.has(key)) return '';
    this.#approvingSameNonce.add(key);

    let nonceLock: NonceLock | undefined;
    try {
      if (!hasNonce) nonceLock = await this.getNonceLock(first.from, networkClientId);
      const nonce = nonceLock ? toHex(nonceLock.nextNonce) : first.nonce;
      if (nonceLock) projectLogger('Using nonce from nonce tracker', nonce, nonceLock.nonceDetails);
      return await Promise.all(
        transactions.map((params) => {
          params.nonce = nonce;
          return this.#signExternalTransaction(params.chainId, params);
        }),
      );
    } catch (error) {
      projectLogger('Error while signing transactions with same nonce', error);
      throw error;
    } finally {
      nonceLock?.releaseLock();
      this.#approvingSameNonce.delete(key);
    }
  }

  /** The next nonce of an account, held until its lock is released. */
  async getNonceLock(address: string, networkClientId: string): Promise<NonceLock> {
    const chainId = getChainId({ messenger: this.messenger, networkClientId });
    return this.#queue.reserveNonce({ address: address as Hex, chainId, networkClientId });
  }

  async noteRelaySubmission(transactionId: string, relay: RelaySubmission): Promise<void> {
    // The transaction may have ended while the relay answered.
    if (!relay.isHandedOver) this.#getUnfinishedTransaction(transactionId);
    const transactionMeta = this.updateTransactionInternal(
      { transactionId, skipValidation: true, skipResimulateCheck: true },
      (draft) => {
        draft.relay = relay;
        if (!isFinalStatus(draft.status)) draft.status = TransactionStatus.signed;
        if (relay.isHandedOver && !relay.uuid) draft.isUnacknowledged = true;
      },
    );
    await this.#flush();
    if (!relay.isHandedOver) return;
    this.publishStatus(transactionMeta);
    this.#queue.noteAnswer(transactionId);
    this.#handOvers.get(transactionId)?.();
  }

  failTransaction(transactionId: string, error: Error): void {
    const transaction = this.getTransaction(transactionId);
    if (transaction) this.#failTransaction(transaction, error);
  }

  /** Stores a transaction that was sent by other means and is already in a block. */
  confirmExternalTransaction(
    transactionMeta: TransactionMeta,
    txReceipt: TransactionReceipt,
    baseFeePerGas?: Hex,
  ): void {
    this.#validateExternalTransaction(transactionMeta);
    const confirmed: TransactionMeta = {
      ...transactionMeta,
      status: TransactionStatus.confirmed,
      txReceipt,
      ...(baseFeePerGas && { baseFeePerGas }),
    };
    try {
      this.addTransactionRecord(confirmed);
      this.#onNonceUsed(confirmed);
      this.publishStatus(confirmed);
      void this.#updatePostBalance(confirmed);
      this.messenger.publish('TransactionController:transactionConfirmed', confirmed);
    } catch (error) {
      projectLogger('Failed to confirm an external transaction', error);
    }
  }

  /** Ends the wait for a signature, for example when the user disconnects the signing device. */
  abortTransactionSigning(transactionId: string): void {
    this.getTransactionOrThrow(transactionId, 'Cannot abort signing as no transaction metadata found');
    const abort = this.#signingAborts.get(transactionId);
    if (!abort) throw new Error('Cannot abort signing as transaction is not waiting for signing');
    abort(new Error('Signing aborted by user'));
    this.#signingAborts.delete(transactionId);
  }

  /**
   * Signs and publishes a transaction of an earlier run that waits for its signer. If it fails before the signature,
   * it goes on waiting.
   */
  async signWaitingTransaction(transactionId: string): Promise<void> {
    const waiting = this.getTransaction(transactionId);
    if (!waiting?.isAwaitingSigner) throw new Error('The transaction does not wait for a signature');
    this.#setAwaitingSigner(transactionId, false);
    try {
      const networkClientId = this.#tracking.getNetworkClientId(waiting);
      await checkCallPrice(waiting.txParams, { messenger: this.messenger, networkClientId });
      await this.#signAtNextNonce(transactionId, { wasAsked: true });
      await this.#publishSignedTransaction(transactionId, {});
    } catch (error) {
      const current = this.getTransaction(transactionId);
      if (current?.status === TransactionStatus.approved) {
        const isPaid = error instanceof NoLongerDueError && error.code === 'paid';
        if (isPaid) this.#rejectTransaction(transactionId, undefined, error);
        else if (this.#withdrawn.has(transactionId)) this.#rejectTransaction(transactionId);
        else this.#setAwaitingSigner(transactionId, true);
      } else if (current && !isFinalStatus(current.status)) {
        this.#failTransaction(current, error instanceof Error ? error : new Error(messageOf(error)));
      }
      throw error;
    } finally {
      this.#queue.noteAnswer(transactionId);
      this.#withdrawn.delete(transactionId);
    }
  }

  #setAwaitingSigner(transactionId: string, isAwaitingSigner: boolean): void {
    this.updateTransactionInternal({ transactionId, skipValidation: true, skipResimulateCheck: true }, (draft) => {
      if (isAwaitingSigner) draft.isAwaitingSigner = true;
      else delete draft.isAwaitingSigner;
    });
  }

  async #processTransaction(
    transactionMeta: TransactionMeta,
    { actionId, lookAgain, publishHook, requireApproval, traceContext }: ProcessOptions,
  ): Promise<string> {
    const { id, simulationFails } = transactionMeta;
    // A service that does not answer would hold the nonce lock, and with it all later payments.
    const check =
      lookAgain &&
      (() =>
        withTimeLimit(lookAgain(id), LONGEST_LOOK_MS, () => {
          throw new Error('It could not be checked in time whether the payment is still due');
        }));
    let resultCallbacks: AddResult['resultCallbacks'];
    if (requireApproval) {
      const stopLooking = check && this.#lookWhileOpen(id, check);
      try {
        const answer = await this.#requestApproval(transactionMeta, { shouldShowRequest: true, traceContext });
        resultCallbacks = (answer as AddResult | undefined)?.resultCallbacks;
      } catch (error) {
        return this.#rejectTransactionAndThrow(id, actionId, error);
      } finally {
        stopLooking?.();
      }
    }
    // The approval screen may close once the relay has the payment.
    if (resultCallbacks) this.#handOvers.set(id, () => resultCallbacks?.success());
    let hash: Hex;
    try {
      // A failed estimate sets a third of a block as the limit, and no user sees the warning.
      if (!requireApproval && simulationFails) throw new Error(`The transaction would fail: ${simulationFails.reason}`);
      this.#approveTransaction(id, actionId);
      let lookedAt = 0;
      const look = async () => {
        await check?.();
        lookedAt = Date.now();
      };
      await this.#signAtNextNonce(id, { lookAgain: check && look, wasAsked: requireApproval });
      // A device may have taken minutes to sign, and not every payment was checked before.
      if (!isYoungerThan(LOOK_EVERY_MS, lookedAt)) await look();
      hash = await this.#publishSignedTransaction(id, { actionId, publishHook, traceContext });
    } catch (error) {
      const failure = error instanceof Error ? error : new Error(messageOf(error));
      const current = this.getTransaction(id) ?? transactionMeta;
      // The user can still reject on the signing device, which also ends the transactions that would have left
      // together with this one.
      if ((isUserRejection(error) || error instanceof NoLongerDueError) && this.#isStillHere(current)) {
        this.#rejectTransaction(id, actionId, error);
      } else if (!isFinalStatus(current.status)) this.#failTransaction(current, failure, actionId);
      resultCallbacks?.error(failure);
      throw failure;
    } finally {
      this.#queue.noteAnswer(id);
      this.#handOvers.delete(id);
      this.#withdrawn.delete(id);
    }
    resultCallbacks?.success(hash);
    return hash;
  }

  /** Whether no node, relay or custodian has the transaction yet, signed or not. */
  #isStillHere({ hash, isExternalSign, relay, status }: TransactionMeta): boolean {
    if (status === TransactionStatus.approved) return true;
    const isSent = this.state.submitHistory.some((entry) => isSameHex(entry.hash, hash));
    return status === TransactionStatus.signed && !isExternalSign && !relay && !isSent;
  }

  #requestApproval(
    { id, origin }: TransactionMeta,
    { shouldShowRequest, traceContext }: { shouldShowRequest: boolean; traceContext?: TraceSpan },
  ): Promise<unknown> {
    this.trace({ name: 'Notification Display', id, parentContext: traceContext });
    const request = {
      id,
      origin: origin ?? ORIGIN_NEMBRA,
      type: ApprovalType.Transaction,
      requestData: { txId: id },
      expectsResult: true,
    };
    return this.messenger.call('ApprovalController:addRequest', request, shouldShowRequest);
  }

  #approveTransaction(transactionId: string, actionId: string | undefined): void {
    const { status } = this.getTransactionOrThrow(transactionId, 'The transaction was withdrawn');
    if (status !== TransactionStatus.unapproved) throw new Error(`The transaction is already ${status}`);
    const transactionMeta = this.#setStatus(transactionId, TransactionStatus.approved);
    this.messenger.publish('TransactionController:transactionApproved', { transactionMeta, actionId });
    this.publishStatus(transactionMeta);
  }

  /** Withdraws the approval request once the payment is no longer due. Returns the function that stops the checks. */
  #lookWhileOpen(transactionId: string, lookAgain: () => Promise<void>): () => void {
    const poller = new Poller(LOOK_EVERY_MS);
    poller.startPolling(async () => {
      // A check that fails for another reason, for example without a network, counts only before the signature.
      const failure: unknown = await lookAgain().catch((error) => error);
      const isOpen = this.getTransaction(transactionId)?.status === TransactionStatus.unapproved;
      if (!(failure instanceof NoLongerDueError) || !isOpen) return;
      this.#rejectTransaction(transactionId, undefined, failure);
      try {
        this.messenger.call('ApprovalController:rejectRequest', transactionId, failure);
      } catch (error) {
        projectLogger('The user has just answered a withdrawn question', error);
      }
    });
    return () => poller.stopAllPolling();
  }

  /** The chain takes its fee for a failed transaction too, and much may have changed since the user was asked. */
  async #checkStillWorks({ id, originalGasEstimate, simulationFails, txParams }: TransactionMeta): Promise<void> {
    // The first estimate failed too: the user has seen the warning, or the dapp knows what the transaction waits for.
    if (!txParams.data || !originalGasEstimate || simulationFails) return;
    const networkClientId = this.#tracking.getNetworkClientId(this.getTransactionOrThrow(id));
    if (!(await this.wouldRevert(txParams, networkClientId))) return;
    // One of a provider's nodes may lag behind the block that the dapp has waited for, for example one with an
    // approval.
    await wait(NODE_LAG_MS);
    if (await this.wouldRevert(txParams, networkClientId)) throw new NoLongerDueError('would_fail');
  }

  /** Signs with the next free nonce. The lock is held only until the record is on disk. */
  async #signAtNextNonce(
    transactionId: string,
    { lookAgain, wasAsked }: { lookAgain?: () => Promise<void>; wasAsked?: boolean } = {},
  ): Promise<void> {
    const transaction = await this.#prepareForSigning(transactionId);
    const { isExternalSign, txParams } = transaction;
    if (isExternalSign) return;
    const isSignedLater = this.hooks.isSignedByPublishHook?.(transaction) ?? false;
    const isDueOnce = lookAgain !== undefined;
    const nonceLock =
      isSignedLater === true ? undefined : await this.#takeTurn(transaction, { isSignedLater, isDueOnce, wasAsked });
    if (!nonceLock) {
      this.#getUnfinishedTransaction(transactionId);
      this.updateTransactionInternal({ transactionId, skipResimulateCheck: true }, (draft) => {
        draft.isExternalSign = true;
        // The relay's own transaction carries this one. A nonce that the account does not use would hold up later
        // payments.
        delete draft.txParams.nonce;
      });
      return;
    }
    try {
      // Only now: a payment that another device makes from here on takes the same nonce, so that the chain accepts only
      // one of the two. With a nonce of its own, a payment is checked after the signature, because the check may need
      // the lock to read the next nonce.
      if (txParams.nonce === undefined) await lookAgain?.();
      await this.#checkRunsCalls(transaction);
      const transactionMeta = await this.#signTransaction(transactionId, txParams.nonce ?? toHex(nonceLock.nextNonce));
      this.#queue.noteSigned(transactionId);
      this.publishStatus(transactionMeta);
      await this.#flush();
    } finally {
      nonceLock.releaseLock();
    }
  }

  /**
   * Returns the lock of the next nonce, or undefined if the publish hook signs the transaction. All questions run in
   * parallel, since the user waits.
   */
  async #takeTurn(
    transaction: TransactionMeta,
    { isSignedLater, isDueOnce, wasAsked }: Turn,
  ): Promise<NonceLock | undefined> {
    const turn = this.#queue.takeTurn(transaction, this.#tracking.getNetworkClientId(transaction), isDueOnce);
    try {
      const checking = wasAsked && this.#checkStillWorks(transaction);
      const [nonceLock, isLater] = await Promise.all([turn, isSignedLater, checking]);
      if (!isLater) return nonceLock;
      nonceLock.releaseLock();
      return undefined;
    } catch (error) {
      turn.then(({ releaseLock }) => releaseLock()).catch(() => undefined);
      throw error;
    }
  }

  /**
   * An account may have lost its upgrade since its batch was made, often by the very transaction that the batch
   * waited for. The chain would then run none of the calls and report success.
   */
  async #checkRunsCalls(transaction: TransactionMeta): Promise<void> {
    const { authorizationList, data, from, to } = transaction.txParams;
    if (authorizationList?.length || !isSameHex(from, to) || !isBatchData(data)) return;
    const { isSupported } = await isAccountUpgradedToEIP7702({
      address: from,
      chainId: transaction.chainId,
      messenger: this.messenger,
      networkClientId: this.#tracking.getNetworkClientId(transaction),
      publicKey: this.publicKeyEIP7702,
    });
    if (!isSupported) throw new Error('The account has become a standard one, which cannot run several calls at once');
  }

  /** Runs before a nonce is taken, since the hooks may decide that the transaction needs none. */
  async #prepareForSigning(transactionId: string): Promise<TransactionMeta> {
    const transactionMeta = this.getTransactionOrThrow(transactionId);
    const change = await this.hooks.beforeSign?.({ transactionMeta });
    if (!change?.updateTransaction) return transactionMeta;
    this.#getUnfinishedTransaction(transactionId);
    return this.updateTransactionInternal({ transactionId, skipResimulateCheck: true }, (draft) => {
      change.updateTransaction?.(draft);
    });
  }

  /** Stores the signed transaction with its hash, so that it can be followed even if its publication fails. */
  async #signTransaction(transactionId: string, nonce: Hex | undefined): Promise<TransactionMeta> {
    const approved = this.getTransactionOrThrow(transactionId);
    // The record has no nonce before the signature: if the app ends here, the next payment takes it.
    const unsigned = { ...approved, txParams: { ...approved.txParams, nonce } };
    const { rawTx, txParams } = await this.#untilAborted(transactionId, () => this.#sign(unsigned));
    this.#getUnfinishedTransaction(transactionId);
    return this.updateTransactionInternal(
      { transactionId, skipValidation: true, skipResimulateCheck: true },
      (draft) => {
        draft.status = TransactionStatus.signed;
        draft.txParams = txParams;
        draft.rawTx = rawTx;
        draft.hash = getTransactionHash(rawTx);
      },
    );
  }

  /**
   * A transaction may be ended while it waits for a node, a device or a hook. One that the user has seen end must not
   * be sent.
   */
  #getUnfinishedTransaction(transactionId: string): TransactionMeta {
    const transaction = this.getTransactionOrThrow(transactionId, 'The transaction was withdrawn');
    if (isFinalStatus(transaction.status)) throw new Error(`The transaction is already ${transaction.status}`);
    return transaction;
  }

  async #sign(transactionMeta: TransactionMeta): Promise<{ rawTx: Hex; txParams: TransactionParams }> {
    const { messenger } = this;
    const { chainId, txParams } = transactionMeta;
    validateTransactionParams(txParams, chainId);
    const { authorizationList } = txParams;
    const signedList =
      authorizationList?.length && (await signAuthorizationList({ authorizationList, messenger, transactionMeta }));
    const params = signedList ? { ...txParams, authorizationList: signedList } : txParams;
    return { rawTx: await signTransactionParams({ messenger, params, chainId }), txParams: params };
  }

  async #untilAborted<Result>(transactionId: string, sign: () => Promise<Result>): Promise<Result> {
    if (this.#withdrawn.has(transactionId)) throw providerErrors.userRejectedRequest();
    const aborted = new Promise<never>((_, reject) => {
      this.#signingAborts.set(transactionId, reject);
    });
    try {
      return await Promise.race([sign(), aborted]);
    } finally {
      this.#signingAborts.delete(transactionId);
    }
  }

  async #signExternalTransaction(chainId: Hex, params: TransactionParams): Promise<Hex> {
    const { messenger } = this;
    return signTransactionParams({ messenger, params: normalizeTransactionParams(params), chainId });
  }

  async #publishSignedTransaction(
    transactionId: string,
    { actionId, publishHook, traceContext }: ProcessOptions,
  ): Promise<Hex> {
    const transactionMeta = this.#getUnfinishedTransaction(transactionId);
    const { rawTx } = transactionMeta;
    await this.#notePreTxBalance(transactionMeta);
    const { transactionHash } = await this.#defaultPublishHook(
      { publishHookOverride: publishHook, traceContext },
      transactionMeta,
      rawTx ?? '0x',
    );
    this.#markSubmitted(transactionId, transactionHash, actionId);
    return transactionHash;
  }

  async #defaultPublishHook(
    { publishHookOverride, traceContext }: Pick<ProcessOptions, 'traceContext'> & { publishHookOverride?: PublishHook },
    transactionMeta: TransactionMeta,
    rawTx: Hex,
  ): Promise<{ transactionHash: Hex }> {
    const transactionHash = await this.trace({ name: 'Publish', parentContext: traceContext }, async () => {
      const hook = publishHookOverride ?? this.hooks.publish;
      const answer = await hook?.(transactionMeta, rawTx);
      const hash = answer?.transactionHash as Hex | null | undefined;
      // The hook may have had the transaction signed again.
      return hash ?? this.#publishTransaction(this.#getUnfinishedTransaction(transactionMeta.id));
    });
    projectLogger('Publish successful', transactionHash);
    return { transactionHash };
  }

  async #publishTransaction(
    transactionMeta: TransactionMeta,
    { skipSubmitHistory }: { skipSubmitHistory?: boolean } = {},
  ): Promise<Hex> {
    const { rawTx } = transactionMeta;
    if (!rawTx) throw new Error('Missing raw transaction');
    const networkClientId = this.#tracking.getNetworkClientId(transactionMeta);
    const { hash, isAcknowledged } = await sendRawTransaction({ messenger: this.messenger, networkClientId, rawTx });
    // The transaction is already published: an error below must not mark it as failed.
    try {
      this.updateTransactionInternal(
        { transactionId: transactionMeta.id, skipValidation: true, skipResimulateCheck: true },
        (draft) => {
          if (isAcknowledged) delete draft.isUnacknowledged;
          // A node that once had the transaction may have passed it on, even if a later publication fails.
          else if (draft.status === TransactionStatus.signed) draft.isUnacknowledged = true;
        },
      );
      if (!skipSubmitHistory) this.updateSubmitHistory(transactionMeta, { hash, rawTransaction: rawTx });
    } catch (error) {
      projectLogger('Failed to note a published transaction', hash, error);
    }
    return hash;
  }

  /** Publishes a transaction again that no node has, unless it is too late for what the user wanted then. */
  async #onLostTransaction(transactionMeta: TransactionMeta, looks: number): Promise<void> {
    const { hash, isUnacknowledged, submittedTime = 0, time, txParams } = transactionMeta;
    // A later payment or speed-up that failed has left its nonce to this one. A cancel is the user's last decision.
    const counts = ({ status, type }: TransactionMeta) =>
      type === TransactionType.cancel || !ENDED_WITHOUT_EFFECT.includes(status);
    const isReplaced = this.state.transactions.some(
      (other) =>
        other.time > time &&
        counts(other) &&
        other.chainId === transactionMeta.chainId &&
        other.txParams.nonce === txParams.nonce &&
        isSameHex(other.txParams.from, txParams.from),
    );
    const isSentByUs = this.state.submitHistory.some((entry) => isSameHex(entry.hash, hash));
    if (isReplaced || !isSentByUs) return;
    // A cancel is sent however late it is: without it, the nonce of the cancelled payment would stay unused.
    const isCancel = transactionMeta.type === TransactionType.cancel;
    const latestMs = isUnacknowledged ? LATEST_RESEND_MS : LATEST_RESEND_OF_FORGOTTEN_MS;
    if (!isCancel && !isYoungerThan(latestMs, submittedTime)) {
      if (looks >= LOOKS_FOR_A_TRACE)
        this.#failTransaction(transactionMeta, new Error('The network was never reached'));
      return;
    }
    projectLogger('Sending a lost transaction again', transactionMeta.id);
    await this.#publishTransaction(transactionMeta, { skipSubmitHistory: true });
  }

  /** Never throws, since the transaction is already published. */
  #markSubmitted(transactionId: string, hash: Hex, actionId?: string): void {
    // While the node answered, the chain may have mined another transaction with this nonce.
    if (this.getTransaction(transactionId)?.replacedById) return;
    const isSentByUs = this.state.submitHistory.some((entry) => isSameHex(entry.hash, hash));
    try {
      const transactionMeta = this.updateTransactionInternal(
        { transactionId, skipValidation: true, skipResimulateCheck: true },
        (draft) => {
          draft.status = TransactionStatus.submitted;
          draft.submittedTime = Date.now();
          draft.hash = hash;
          // A transaction that a hook has published is on the chain by the time its hash is known.
          if (!isSentByUs) delete draft.isUnacknowledged;
        },
      );
      this.messenger.publish('TransactionController:transactionSubmitted', { transactionMeta, actionId });
      this.publishStatus(transactionMeta);
      if (transactionMeta.isIntentComplete) this.#confirmComplete(transactionMeta);
      else this.#tracking.trackPendingTransactions();
    } catch (error) {
      projectLogger('Failed to note a published transaction', hash, error);
    }
  }

  /** Confirms without a receipt a transaction that was carried out by other means, perhaps on another chain. */
  #confirmComplete({ id }: TransactionMeta): void {
    this.#onConfirmedTransaction(this.#setStatus(id, TransactionStatus.confirmed));
  }

  async #notePreTxBalance({ id, networkClientId, txParams: { from }, type }: TransactionMeta): Promise<void> {
    if (type !== TransactionType.swap) return;
    try {
      const preTxBalance = await getBalance({ messenger: this.messenger, networkClientId, address: from });
      this.updateTransactionInternal(
        { transactionId: id, skipValidation: true, skipResimulateCheck: true },
        (draft) => {
          draft.preTxBalance = preTxBalance;
        },
      );
    } catch (error) {
      projectLogger('Failed to read the balance before a swap', error);
    }
  }

  /**
   * Allows one replacement at a time for a nonce: two would be priced against the same transaction, and may be
   * identical.
   */
  async #retryTransaction(request: ReplacementRequest): Promise<void> {
    const { label, transactionId } = request;
    const transactionMeta = this.getTransactionOrThrow(
      transactionId,
      `Cannot ${label} a transaction that is not there`,
    );
    const { chainId, txParams } = transactionMeta;
    const key = [chainId, txParams.from.toLowerCase(), Number(txParams.nonce)].join();
    if (this.#replacing.has(key)) throw new Error(`Cannot ${label} a transaction that is being replaced`);
    this.#replacing.add(key);
    try {
      await this.#replaceTransaction(transactionMeta, request);
    } finally {
      this.#replacing.delete(key);
    }
  }

  /** Signs and publishes a more expensive transaction with the nonce of a pending one. */
  async #replaceTransaction(
    transactionMeta: TransactionMeta,
    {
      gasValues,
      estimatedBaseFee,
      actionId,
      label,
      rate,
      transactionType,
      prepareTransactionParams = (params) => params,
      afterSubmit,
    }: ReplacementRequest,
  ): Promise<void> {
    const { status, txParams } = transactionMeta;
    if (status === TransactionStatus.confirmed) throw new Error(ALREADY_CONFIRMED);
    if (status !== TransactionStatus.submitted || txParams.nonce === undefined) {
      throw new Error(`Cannot ${label} a transaction that is ${status}`);
    }
    const unsigned = createReplacement({
      transactionMeta,
      gasValues,
      rate,
      type: transactionType,
      prepareTransactionParams,
    });
    unsigned.time = this.#getTimeAfterOthers(unsigned);
    if (transactionType === TransactionType.cancel) unsigned.txParams.gas = await this.#getCancelGas(unsigned);
    const { rawTx, txParams: signedParams } = await this.#sign(unsigned);
    const replacement: TransactionMeta = {
      ...unsigned,
      actionId,
      estimatedBaseFee,
      status: TransactionStatus.signed,
      hash: getTransactionHash(rawTx),
      rawTx,
      txParams: signedParams,
    };
    const isTwin = (other: TransactionMeta) => isSameHex(other.hash, replacement.hash);
    if (this.state.transactions.some((other) => isTwin(other) && !ENDED_WITHOUT_EFFECT.includes(other.status))) {
      throw new Error(`Cannot ${label} a transaction twice at one price`);
    }
    this.addTransactionRecord(replacement);
    let hash: Hex;
    try {
      await this.#flush();
      hash = await this.#publishTransactionForRetry(replacement);
    } catch (error) {
      this.deleteTransactionRecord(replacement.id);
      throw error;
    }
    this.#markSubmitted(replacement.id, hash, actionId);
    afterSubmit(this.getTransaction(replacement.id) ?? replacement);
  }

  /**
   * The latest time among the records of a nonce marks the user's last decision, so a new record is always later,
   * even after the clock was set back.
   */
  #getTimeAfterOthers({ time, chainId, txParams: { from, nonce } }: TransactionMeta): number {
    const times = this.state.transactions
      .filter((other) => other.chainId === chainId && isSameHex(other.txParams.from, from))
      .filter(({ txParams }) => txParams.nonce !== undefined && Number(txParams.nonce) === Number(nonce))
      .map((other) => other.time + 1);
    return Math.max(time, ...times);
  }

  /** An upgraded account runs its code when it pays itself, which needs more gas than a plain payment. */
  async #getCancelGas({ txParams, ...transaction }: TransactionMeta): Promise<Hex | undefined> {
    try {
      const networkClientId = this.#tracking.getNetworkClientId(transaction);
      const { gas, simulationFails } = await this.estimateGas(txParams, networkClientId);
      return !simulationFails && BigInt(gas) > BigInt(txParams.gas ?? '0x0') ? gas : txParams.gas;
    } catch (error) {
      projectLogger('Failed to estimate the gas of a cancel', error);
      return txParams.gas;
    }
  }

  async #publishTransactionForRetry(transactionMeta: TransactionMeta): Promise<Hex> {
    try {
      return await this.#publishTransaction(transactionMeta);
    } catch (error) {
      throw isAlreadyConfirmedError(error) ? new Error(ALREADY_CONFIRMED) : error;
    }
  }

  #rejectTransaction(transactionId: string, actionId?: string, error?: unknown): void {
    const transaction = this.getTransaction(transactionId);
    if (!transaction) return;
    this.deleteTransactionRecord(transactionId);
    const transactionMeta: TransactionMeta = {
      ...transaction,
      status: TransactionStatus.rejected,
      error: normalizeTransactionError(error ?? providerErrors.userRejectedRequest()),
    };
    this.publishFinished(transactionMeta);
    this.messenger.publish('TransactionController:transactionRejected', { transactionMeta, actionId });
    this.publishStatus(transactionMeta);
  }

  #rejectTransactionAndThrow(transactionId: string, actionId: string | undefined, error: unknown): never {
    this.#rejectTransaction(transactionId, actionId, error);
    if (!isUserRejection(error) || isClearedRequest(error)) throw error;
    throw providerErrors.userRejectedRequest({
      message: 'Nembra Tx Signature: User denied transaction signature.',
      data: (error as { data?: Json }).data,
    });
  }

  #failTransaction(transaction: TransactionMeta, error: Error, actionId?: string): void {
    const { revert } = error as { revert?: Json };
    const fail = (draft: TransactionMeta) => {
      // The signed data could still be sent, although the user sees the transaction as failed.
      if (draft.status === TransactionStatus.signed) delete draft.rawTx;
      delete draft.isUnacknowledged;
      draft.status = TransactionStatus.failed;
      draft.error = normalizeTransactionError(error);
      if (revert !== undefined) draft.revert = { ...draft.revert, receipt: revert };
    };
    let transactionMeta: TransactionMeta;
    try {
      transactionMeta = this.updateTransactionInternal({ transactionId: transaction.id, skipValidation: true }, fail);
    } catch (updateError) {
      projectLogger('Failed to mark transaction as failed', updateError);
      transactionMeta = { ...transaction };
      fail(transactionMeta);
    }
    const { message } = error;
    this.messenger.publish('TransactionController:transactionFailed', { actionId, error: message, transactionMeta });
    this.publishStatus(transactionMeta);
    this.publishFinished(transactionMeta);
    if (isDoubtful(transactionMeta)) this.#reviseOutcomesLater();
  }

  /** Ends transactions that an earlier run left between approval and publication, unless they were sent after all. */
  #failIncompleteTransactions(): void {
    for (const id of this.#leftovers) {
      const transaction = this.getTransaction(id);
      if (!transaction || !UNSETTLED_STATUSES.includes(transaction.status)) continue;
      if (transaction.relay) {
        void this.#resumeRelayed(transaction);
        continue;
      }
      if (!transaction.hash) {
        if (transaction.status === TransactionStatus.approved && this.hooks.mayAwaitSigner?.(transaction)) {
          this.#setAwaitingSigner(id, true);
          continue;
        }
        this.#failIncompleteTransaction(transaction);
        continue;
      }
      this.#queue.addSearch(id, this.#settleSignedTransaction(transaction));
    }
  }

  async #resumeRelayed({ id }: TransactionMeta): Promise<void> {
    const transaction = { ...this.getTransactionOrThrow(id) };
    try {
      // The record's own network client may have been removed since.
      transaction.networkClientId = this.#tracking.getNetworkClientId(transaction);
    } catch (error) {
      projectLogger('No network serves a relayed transaction', id, error);
    }
    try {
      const answer = await this.hooks.resumeRelayed?.(transaction, transaction.rawTx ?? '0x');
      const current = this.#getUnfinishedTransaction(id);
      const hash = (answer?.transactionHash as Hex | undefined) ?? (await this.#publishTransaction(current));
      this.#markSubmitted(id, hash);
    } catch (error) {
      const current = this.getTransaction(id);
      if (!current || isFinalStatus(current.status) || this.#isDestroyed) return;
      this.#failTransaction(current, error instanceof Error ? error : new Error(messageOf(error)));
    }
  }

  /** The record stays as it is until the node answers. */
  async #settleSignedTransaction({ id, hash, ...transaction }: TransactionMeta): Promise<void> {
    let silentDelayMs = SETTLE_DELAY_MS;
    for (let looks = 0; looks < LOOKS_FOR_A_TRACE; ) {
      const isKnown = hash && (await this.#isOnItsWay({ ...transaction, hash }));
      if (this.#isDestroyed || this.getTransaction(id)?.status !== TransactionStatus.signed) return;
      if (hash && isKnown) {
        this.#markSubmitted(id, hash);
        return;
      }
      if (isKnown === undefined) {
        silentDelayMs = Math.min(silentDelayMs * 2, LONGEST_SETTLE_DELAY_MS);
        await this.#queue.pauseSearch(silentDelayMs);
      } else {
        looks += 1;
        if (looks < LOOKS_FOR_A_TRACE) await wait(SETTLE_DELAY_MS);
      }
    }
    const current = this.getTransaction(id);
    if (current?.status !== TransactionStatus.signed || this.#isDestroyed) return;
    this.#failIncompleteTransaction(current);
  }

  #reviseOutcomesLater(): void {
    clearTimeout(this.#revisionTimer);
    if (this.#isDestroyed) return;
    this.#revisionTimer = setTimeout(() => void this.#reviseOutcomes(), REVISION_DELAY_MS);
  }

  /**
   * Checks whether transactions that were marked as failed were mined after all. A node may not know a transaction
   * that another node of its provider was sent until it is in a block, and a chain can replace its newest blocks.
   */
  async #reviseOutcomes(): Promise<void> {
    for (const [id, looks] of this.#justMined) {
      this.#justMined.set(id, looks + 1);
      await this.#reviseMined(id).catch((error) => projectLogger('Failed to look again for a block', id, error));
      if (looks + 1 >= LOOKS_AT_A_BLOCK) this.#justMined.delete(id);
    }
    if (this.#justMined.size > 0) this.#reviseOutcomesLater();
    for (const { id, hash, ...transaction } of this.state.transactions.filter(isDoubtful)) {
      try {
        const network = { messenger: this.messenger, networkClientId: this.#tracking.getNetworkClientId(transaction) };
        const hashes = [hash, ...(transaction.relay?.hashes ?? [])];
        const txReceipt = await findReceipt({ ...network, hashes });
        if (!txReceipt || hasReverted(txReceipt)) continue;
        const rival = transaction.replacedById ? this.getTransaction(transaction.replacedById) : undefined;
        if (rival?.txReceipt && !(await isBlockUndone({ ...network, receipt: rival.txReceipt }))) continue;
        const current = this.getTransaction(id);
        if (!current || !isDoubtful(current)) continue;
        if (rival?.txReceipt) this.#takeOutOfBlock(rival.id);
        const { error: _error, replacedBy: _replacedBy, replacedById: _replacedById, ...arrived } = current;
        const confirmed: TransactionMeta = {
          ...arrived,
          hash: txReceipt.transactionHash ?? hash,
          status: TransactionStatus.confirmed,
          txReceipt,
        };
        this.updateTransaction(confirmed, 'TransactionController#reviseOutcomes - Transaction has arrived');
        this.#onConfirmedTransaction(confirmed);
        this.#resumePaidTransaction(confirmed);
      } catch (error) {
        projectLogger('Failed to look again for a failed transaction', id, error);
      }
    }
  }

  /**
   * Follows a transaction again whose block the chain has undone, unless another block has it with the same outcome.
   */
  async #reviseMined(id: string): Promise<void> {
    const { hash, txReceipt, ...transaction } = this.getTransaction(id) ?? {};
    if (!hash || !txReceipt) {
      this.#justMined.delete(id);
      return;
    }
    const network = { messenger: this.messenger, networkClientId: this.#tracking.getNetworkClientId(transaction) };
    if (!(await isBlockUndone({ ...network, receipt: txReceipt }))) {
      const latestBlock = await getNetworkClient(network).blockTracker.getLatestBlock();
      const depth = Number(latestBlock) - Number(txReceipt.blockNumber);
      if (depth >= SETTLED_DEPTH) this.#justMined.delete(id);
      return;
    }
    const receipt = await getReceipt({ ...network, hash });
    const current = this.getTransaction(id);
    if (current && receipt && hasReverted(receipt) === hasReverted(txReceipt)) {
      const moved = { ...current, txReceipt: receipt };
      this.updateTransaction(moved, 'TransactionController#reviseMined - Another block has the transaction');
    } else if (current) {
      this.#justMined.delete(id);
      this.#takeOutOfBlock(id);
      this.#tracking.trackPendingTransactions();
    }
  }

  #takeOutOfBlock(id: string): void {
    const { baseFeePerGas: _baseFee, error: _error, txReceipt: _receipt, ...waiting } = this.getTransactionOrThrow(id);
    const transactionMeta: TransactionMeta = { ...waiting, status: TransactionStatus.submitted };
    this.updateTransaction(transactionMeta, 'TransactionController#takeOutOfBlock - Its block was undone');
    this.publishStatus(transactionMeta);
  }

  /** When a step of a payment is lost, the payment fails too. It resumes if the step was mined after all. */
  #resumePaidTransaction({ paysFor }: TransactionMeta): void {
    const paid = paysFor && this.getTransaction(paysFor);
    if (!paid || paid.status !== TransactionStatus.failed || paid.relay?.by !== 'pay') return;
    const { error: _error, ...resumed } = paid;
    this.updateTransaction(
      { ...resumed, status: TransactionStatus.signed },
      'TransactionController#resumePaidTransaction - Its payment has arrived',
    );
    void this.#resumeRelayed(paid);
  }

  /** Returns undefined when the node cannot tell. */
  async #isOnItsWay(transaction: Pick<TransactionMeta, 'chainId' | 'networkClientId'> & { hash: Hex }) {
    try {
      const networkClientId = this.#tracking.getNetworkClientId(transaction);
      const request = { messenger: this.messenger, networkClientId, hash: transaction.hash };
      return Boolean(await getReceipt(request)) || (await isTransactionKnown(request));
    } catch (error) {
      projectLogger('Failed to look for a transaction of an earlier run', transaction.hash, error);
      return undefined;
    }
  }

  #failIncompleteTransaction(transaction: TransactionMeta): void {
    const requiredIds = transaction.requiredTransactionIds ?? [];
    const required = requiredIds.map((id) => this.getTransaction(id));
    const isAllConfirmed =
      required.length > 0 && required.every((other) => other?.status === TransactionStatus.confirmed);
    const message = 'Transaction incomplete at startup';
    this.#failTransaction(
      transaction,
      new Error(isAllConfirmed ? `${message} with all required transactions confirmed` : message),
    );
    for (const other of required) {
      // A signed transaction may already be published, and is followed by itself.
      if (!other || isFinalStatus(other.status) || other.hash) continue;
      this.#failTransaction(other, new Error('Parent transaction incomplete at startup'));
    }
  }

  #onConfirmedTransaction(transactionMeta: TransactionMeta): void {
    projectLogger('Processing confirmed transaction', transactionMeta.id);
    this.#onNonceUsed(transactionMeta);
    this.messenger.publish('TransactionController:transactionConfirmed', transactionMeta);
    this.publishStatus(transactionMeta);
    void this.#updatePostBalance(transactionMeta);
  }

  /** Called when the transaction is in a block, whether it succeeded or not. */
  #onNonceUsed({ id, chainId, txReceipt }: TransactionMeta): void {
    this.#tracking.getNonceTracker(chainId).noteMined(id);
    this.#markNonceDuplicatesDropped(id);
    if (!txReceipt) return;
    this.#justMined.set(id, 0);
    this.#reviseOutcomesLater();
  }

  #markNonceDuplicatesDropped(transactionId: string): void {
    const confirmed = this.getTransaction(transactionId);
    const nonce = confirmed?.txParams.nonce;
    if (!confirmed || nonce === undefined) return;
    const isDuplicate = ({ id, chainId, isTransfer, status, txParams, type }: TransactionMeta) =>
      id !== transactionId &&
      isSameHex(txParams.from, confirmed.txParams.from) &&
      txParams.nonce !== undefined &&
      Number(txParams.nonce) === Number(nonce) &&
      chainId === confirmed.chainId &&
      type !== TransactionType.incoming &&
      isTransfer === undefined &&
      status !== TransactionStatus.confirmed;
    const duplicateIds = this.state.transactions.filter(isDuplicate).map(({ id }) => id);
    if (duplicateIds.length === 0) return;

    this.update((state) => {
      for (const transaction of state.transactions) {
        if (!duplicateIds.includes(transaction.id)) continue;
        transaction.replacedBy = confirmed.hash;
        transaction.replacedById = confirmed.id;
      }
    });
    for (const id of duplicateIds) {
      const duplicate = this.getTransaction(id);
      if (duplicate && !ENDED_WITHOUT_EFFECT.includes(duplicate.status)) this.#setTransactionStatusDropped(duplicate);
    }
  }

  #setTransactionStatusDropped(transaction: TransactionMeta): void {
    const transactionMeta: TransactionMeta = { ...transaction, status: TransactionStatus.dropped };
    this.messenger.publish('TransactionController:transactionDropped', { transactionMeta });
    this.updateTransaction(transactionMeta, 'TransactionController#setTransactionStatusDropped - Transaction dropped');
    this.publishStatus(transactionMeta);
  }

  #validateExternalTransaction({ id, chainId, hash, txParams }: TransactionMeta): void {
    const others = this.state.transactions.filter(
      (transaction) =>
        transaction.chainId === chainId &&
        transaction.type !== TransactionType.incoming &&
        isSameHex(transaction.txParams.from, txParams.from),
    );
    if (others.some((other) => other.id === id || isSameHex(other.hash, hash))) {
      throw new Error('The external transaction is already known');
    }
    const isNonceTaken = others.some(
      ({ status, txParams: { nonce } }) =>
        status === TransactionStatus.confirmed && nonce !== undefined && Number(nonce) === Number(txParams.nonce),
    );
    if (isNonceTaken) throw new Error('The nonce of the external transaction belongs to a confirmed one');
  }

  async #updatePostBalance(transactionMeta: TransactionMeta): Promise<void> {
    if (transactionMeta.type !== TransactionType.swap) return;
    try {
      const result = await updatePostTransactionBalance(transactionMeta, {
        messenger: this.messenger,
        networkClientId: this.#tracking.getNetworkClientId(transactionMeta),
        getTransaction: this.getTransaction,
        updatePostTxBalance: (transactionId, postTxBalance) =>
          this.updateTransactionInternal(
            { transactionId, skipValidation: true, skipResimulateCheck: true },
            (draft) => {
              draft.postTxBalance = postTxBalance;
            },
          ),
      });
      if (!result) return;
      const { updatedTransactionMeta, approvalTransactionMeta } = result;
      this.messenger.publish('TransactionController:postTransactionBalanceUpdated', {
        transactionMeta: updatedTransactionMeta,
        approvalTransactionMeta,
      });
    } catch (error) {
      projectLogger('Error while updating post transaction balance', error);
    }
  }

  #createNonceTracker(chainId: Hex): NonceTracker {
    const getTransactions = (address: Hex, statuses: readonly TransactionStatus[]) =>
      this.state.transactions.filter(
        (transaction) =>
          transaction.chainId === chainId &&
          statuses.includes(transaction.status) &&
          transaction.type !== TransactionType.incoming &&
          isSameHex(transaction.txParams.from, address),
      );
    return new NonceTracker({
      getNetworkNonce: (address, networkClientId) =>
        getConfirmedNonce({ messenger: this.messenger, networkClientId, address }),
      getPendingNonce: (address, networkClientId) =>
        getPendingNonce({ messenger: this.messenger, networkClientId, address }),
      // A relay may neither send a transaction nor give it up. After a time the next payment takes its nonce.
      getPendingTransactions: (address) =>
        getTransactions(address, UNDER_WAY_STATUSES).filter(
          ({ relay, status }) =>
            !relay || status === TransactionStatus.submitted || isYoungerThan(LATEST_RESEND_MS, relay.time),
        ),
      getConfirmedTransactions: (address) =>
        getTransactions(address, [TransactionStatus.confirmed, TransactionStatus.failed]).filter(
          ({ txReceipt }) => txReceipt,
        ),
    });
  }

  #createPendingTransactionTracker({
    client,
    networkClientId,
  }: {
    client: NetworkClient;
    networkClientId: string;
  }): PendingTransactionTracker {
    const { chainId } = client.configuration;
    const tracker = new PendingTransactionTracker({
      blockTracker: client.blockTracker,
      getGlobalLock: () => this.#tracking.getNonceTracker(chainId).acquireChainLock(),
      getTransactions: () =>
        this.state.transactions.filter(
          (transaction) =>
            transaction.status === TransactionStatus.submitted &&
            this.#tracking.isServedBy(transaction, networkClientId),
        ),
      hooks: { beforeCheckPendingTransaction: this.hooks.beforeCheckPendingTransaction ?? (() => true) },
      isNonceInUse: ({ txParams: { from } }, nonce) =>
        this.state.transactions.some(
          (other) =>
            other.chainId === chainId &&
            UNDER_WAY_STATUSES.includes(other.status) &&
            isSameHex(other.txParams.from, from) &&
            other.txParams.nonce !== undefined &&
            Number(other.txParams.nonce) === nonce,
        ),
      messenger: this.messenger,
      networkClientId,
      onLostTransaction: (transactionMeta, looks) => this.#onLostTransaction(transactionMeta, looks),
    });
    this.#addPendingTransactionTrackerListeners(tracker);
    return tracker;
  }

  #addPendingTransactionTrackerListeners({ hub }: PendingTransactionTracker): void {
    hub.on('transaction-updated', (transactionMeta, note) => this.updateTransaction(transactionMeta, note));
    hub.on('transaction-confirmed', (transactionMeta) => this.#onConfirmedTransaction(transactionMeta));
    hub.on('transaction-dropped', (transactionMeta) => {
      this.#setTransactionStatusDropped(transactionMeta);
      // The nonce may have been used by a transaction that was marked as failed.
      void this.#reviseOutcomes();
      this.#reviseOutcomesLater();
    });
    hub.on('transaction-failed', (transactionMeta, error) => {
      this.#failTransaction(transactionMeta, error);
      this.#onNonceUsed(transactionMeta);
    });
  }

  #claimBatchId(batchId: Hex, { transactions: calls }: TransactionBatchRequest): boolean {
    const isOfAnother = (transaction: TransactionMeta) =>
      isSameHex(transaction.batchId, batchId) && !calls.some((call) => call.existingTransaction?.id === transaction.id);
    if (this.#batchIds.has(batchId.toLowerCase()) || this.state.transactions.some(isOfAnother)) return false;
    this.#batchIds.add(batchId.toLowerCase());
    return true;
  }

  /** Keeps the batch if some of its calls were sent: the user has to know which ones before trying again. */
  #stopBatch(batchId: Hex, error: unknown): void {
    const wasSent = this.state.transactions.some(
      (transaction) => transaction.batchId === batchId && transaction.submittedTime !== undefined,
    );
    const stopReason = error instanceof BatchStoppedError ? error.reason : undefined;
    this.#updateBatches((batches) =>
      wasSent
        ? batches.map((batch) => (batch.id === batchId ? { ...batch, hasStopped: true, stopReason } : batch))
        : batches.filter(({ id }) => id !== batchId),
    );
  }

  /**
   * The end of the app has stopped these batches, except those whose last call had left. The user had not approved
   * those without a transaction.
   */
  #stopLeftBatches(): void {
    if (this.state.transactionBatches.length === 0) return;
    const isIncomplete = ({ id, hasStopped, transactions: calls }: TransactionBatchMeta) => {
      const records = this.state.transactions.filter(({ batchId }) => batchId === id);
      const hasLeft = records.some(
        ({ batchStep, relay, submittedTime }) => batchStep?.step === calls.length && (relay || submittedTime),
      );
      return records.length > 0 && (hasStopped || !hasLeft);
    };
    this.#updateBatches((batches) => batches.filter(isIncomplete).map((batch) => ({ ...batch, hasStopped: true })));
  }

  #updateBatches(change: (batches: TransactionBatchMeta[]) => TransactionBatchMeta[]): void {
    this.update((state) => {
      state.transactionBatches = change(this.state.transactionBatches);
    });
  }

  #setStatus(transactionId: string, status: TransactionStatus): TransactionMeta {
    return this.updateTransactionInternal(
      { transactionId, skipValidation: true, skipResimulateCheck: true },
      (draft) => {
        draft.status = status;
      },
    );
  }
}

/** The error of a speed-up or a cancel that comes too late. */
export const ALREADY_CONFIRMED = 'Previous transaction is already confirmed';

/**
 * Ended without a receipt of its own. For a while, the block of the transaction that used its nonce may still be undone.
 * A payment that the network has lost can be mined until another one uses its nonce. A step of a larger payment is
 * different: that payment would go on weeks later.
 */
function isDoubtful(transactionMeta: TransactionMeta): boolean {
  const { status, hash, txReceipt, time, submittedTime, replacedById, paysFor } = transactionMeta;
  if (!ENDED_WITHOUT_EFFECT.includes(status) || !hash || txReceipt) return false;
  const isLost = status === TransactionStatus.failed && submittedTime !== undefined && !replacedById && !paysFor;
  return isLost || Date.now() - time < REVISED_FOR_MS;
}

function applyCost(transactionMeta: TransactionMeta, { layer1GasFee, ...gasParams }: CallCost): void {
  const { from, to, data, value } = transactionMeta.txParams;
  transactionMeta.txParams = normalizeTransactionParams({ from, to, data, value, ...gasParams });
  transactionMeta.layer1GasFee = layer1GasFee;
}

function createRecord({
  txParams,
  chainId,
  type,
  options,
}: {
  txParams: TransactionParams;
  chainId: Hex;
  type: TransactionType;
  options: AddTransactionOptions;
}): TransactionMeta {
  const { gasFeeToken, isInternal, networkClientId, origin } = options;
  return {
    id: createId(),
    actionId: options.actionId,
    assetsFiatValues: options.assetsFiatValues,
    batchId: options.batchId,
    batchStep: options.batchStep,
    ...(options.lookAgain && { canLapse: true }),
    chainId,
    dappSuggestedGasFees: generateDappSuggestedGasFees(txParams, origin, isInternal || origin === ORIGIN_NEMBRA),
    deviceConfirmedOn: options.deviceConfirmedOn,
    disableGasBuffer: options.disableGasBuffer,
    excludeNativeTokenForFee: options.excludeNativeTokenForFee,
    isGasFeeSponsored: options.isGasFeeSponsored,
    isInternal,
    isStateOnly: options.isStateOnly,
    nestedTransactions: options.nestedTransactions,
    networkClientId,
    origin,
    paysFor: options.paysFor,
    requiredAssets: options.requiredAssets,
    securityAlertResponse: options.securityAlertResponse,
    selectedGasFeeToken: gasFeeToken,
    status: TransactionStatus.unapproved,
    time: Date.now(),
    txParams,
    type,
  };
}
