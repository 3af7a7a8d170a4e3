/*
 * Moves money between the user's account and the trading wallet: it starts deposits, claims and
 * withdrawals, steps in while their transactions are signed and published, and reports how they
 * end. Starting a deposit or claim marks the account as pending in the host state, and the signing
 * and publishing steps find a claim again through that mark. Status changes are first traced to
 * the original transaction; an ending then updates analytics, state and waiting orders. Sets and
 * maps keyed by transaction id keep repeated changes from being reported twice.
 */
import { wait } from '@nembra/controller-host';
import { type Hex, isSameAddress, toErrorMessage, toHex } from '@nembra/primitives';
import {
  findReplacement,
  NoLongerDueError,
  type RelaySubmission,
  type TransactionMeta,
  TransactionStatus,
  TransactionType,
} from '@nembra/transaction-controller';
import type { AccountReads } from '../AccountReads';
import { PredictEventValues, PredictTradeStatus } from '../analytics/vocabulary';
import { PREDICT_BALANCE_CHAIN_ID } from '../constants';
import { NothingToClaimError, PendingResolutionError, PREDICT_ERROR_CODES } from '../errors';
import { findByAddress, type PredictHost, setByAddress } from '../host';
import { toDollars } from '../polymarket/chain';
import { MATIC_CONTRACTS_V2 } from '../polymarket/contracts';
import { type DepositWalletBatch, followDepositWalletBatch } from '../polymarket/depositWallet';
import {
  getErc20TransferRecipient,
  leaveToRelayer,
  listCalls,
  SAFE_EXEC_GAS_LIMIT,
} from '../polymarket/PolymarketMoney';
import { log } from '../polymarket/platform';
import { getSafeTransferAmount, getSafeTransferAmountRaw } from '../polymarket/safe';
import type { PredictPositionRecord } from '../types/account';
import type { PredictTransactionStatusChange } from '../types/events';
import type { PredictSigner } from '../types/signer';
import { findClaimedPositions } from './findClaimedPositions';
import { isPredictTransaction } from './isPredictTransaction';
import type { OrderFlow } from './OrderFlow';
import type { PredictAnalyticsProperties, StartedTransaction } from './records';
import { submitCalls } from './submitCalls';
import { getActualClaimAmount, getDepositedAmount, getValueOfWinnings } from './transactionAmounts';

type FlowType = PredictTransactionStatusChange['type'];
type FlowStatus = PredictTransactionStatusChange['status'];
type TransactionChange = { updateTransaction(transactionMeta: TransactionMeta): void };

/**
 * What the provider gets to sign and publish a claim. The matched address is the key as spelled in
 * pendingClaims, which may differ in letter case from the sender. The pending value is a batch id,
 * or the marker while that is unknown.
 */
export type PendingClaimContext = {
  senderAddress: Hex;
  matchedAddress: string;
  pendingValue: string;
  positions: PredictPositionRecord[];
  signer: PredictSigner;
};

/**
 * A type without an entry gives undefined, which is how transactions of other features are told
 * apart and ignored.
 */
const FLOW_TYPES: Partial<Record<string, FlowType>> = {
  [TransactionType.predictDeposit]: 'deposit',
  [TransactionType.predictDepositAndOrder]: 'depositAndOrder',
  [TransactionType.predictClaim]: 'claim',
  [TransactionType.predictWithdraw]: 'withdraw',
};
/**
 * Failed and dropped share one status, so a transaction that passes through both is told once.
 * Statuses without an entry, such as signed, are not reported.
 */
const FLOW_STATUSES: Partial<Record<TransactionStatus, FlowStatus>> = {
  [TransactionStatus.approved]: 'approved',
  [TransactionStatus.submitted]: 'depositing',
  [TransactionStatus.confirmed]: 'confirmed',
  [TransactionStatus.failed]: 'failed',
  [TransactionStatus.dropped]: 'failed',
  [TransactionStatus.rejected]: 'rejected',
};
/**
 * Only endings have an entry, so a lookup for approved or depositing gives undefined.
 */
const TRADE_STATUSES: Partial<Record<FlowStatus, PredictTradeStatus>> = {
  confirmed: PredictTradeStatus.SUCCEEDED,
  failed: PredictTradeStatus.FAILED,
  rejected: PredictTradeStatus.CANCELLED,
};
const { QX_PREDICT_CLAIM, QX_PREDICT_DEPOSIT, QX_PREDICT_WITHDRAW } = PredictEventValues.TRANSACTION_TYPE;
/**
 * Claims have no entry because trackClaimTransactionOutcome reports them. #replaceCall therefore
 * uses the unknown error for a claim that would revert.
 */
const TERMINAL_FLOWS: Partial<Record<FlowType, { transactionType: string; failure: string }>> = {
  deposit: { transactionType: QX_PREDICT_DEPOSIT, failure: PREDICT_ERROR_CODES.DEPOSIT_FAILED },
  depositAndOrder: { transactionType: QX_PREDICT_DEPOSIT, failure: PREDICT_ERROR_CODES.DEPOSIT_FAILED },
  withdraw: { transactionType: QX_PREDICT_WITHDRAW, failure: PREDICT_ERROR_CODES.WITHDRAW_FAILED },
};
/**
 * Held in a pending record until the batch id is known. Meanwhile it matches a transaction of any
 * batch.
 */
const PENDING = 'pending';
/**
 * Flows that the trading wallet executes, so that they share its nonce. Deposits come from the
 * owner's account and need not be waited for.
 */
const CALLS_OF_WALLET: readonly (FlowType | undefined)[] = ['claim', 'withdraw'];
const UNDER_WAY: readonly TransactionStatus[] = [TransactionStatus.signed, TransactionStatus.submitted];
/** One per second. */
const MOST_LOOKS = 60;
/** The estimate does not include all the gas that the wallet's own calls need. */
const GAS_RESERVE = 1.5;

/**
 * The type of an inner call wins over that of the transaction, because a batch may carry the
 * flow's type on just one call, as a deposit does on its last.
 */
const getFlowType = (transactionMeta: TransactionMeta): FlowType | undefined =>
  listCalls(transactionMeta)
    .map(({ type }) => FLOW_TYPES[type ?? ''])
    .find((type) => type !== undefined) ?? FLOW_TYPES[transactionMeta.type ?? ''];

/** Deposits to the trading wallet, withdrawals from it, and claims. */
export class MoneyFlow {
  /**
   * By lowercase address, since there is no transaction id yet when a claim is started.
   * #takeClaimAnalytics removes the entry with the first report.
   */
  readonly #pendingClaimAnalytics = new Map<string, PredictAnalyticsProperties>();
  /** Where each deposit was started, by transaction. */
  readonly #depositAnalytics = new Map<string, PredictAnalyticsProperties>();
  /**
   * Shared by the normal end of a claim and the report of a late resolution, so that one
   * transaction gives one event.
   */
  readonly #claimTerminalEmitted = new Set<string>();
  readonly #flowTerminalMetricEmitted = new Set<string>();
  /**
   * Requests that have not settled yet, by record and address, so a deposit and a claim of the
   * same account can be open side by side.
   */
  readonly #starting = new Map<string, Promise<StartedTransaction>>();
  /** Transactions that are signed with the next nonce of a Safe wallet, or are about to be. */
  readonly #tookTurn = new Set<string>();
  /** The last reported status of each transaction: its changes arrive more than once. */
  readonly #toldStatuses = new Map<string, FlowStatus>();

  constructor(
    readonly host: PredictHost,
    readonly accounts: AccountReads,
    readonly orders: OrderFlow,
  ) {}

  /** Shows the user a deposit, whose amount is chosen on the confirmation screen. */
  async depositWithConfirmation({
    analyticsProperties = {},
  }: {
    analyticsProperties?: PredictAnalyticsProperties;
  } = {}): Promise<StartedTransaction> {
    const signer = this.accounts.getSigner();
    const { address } = signer;
    const started = await this.#start('pendingDeposits', address, QX_PREDICT_DEPOSIT, async () => {
      const { transactions } = await this.host.provider.prepareDeposit({ signer });
      // Only the last call gets the type. getTransactionAmount reads the deposited amount from the
      // last call as well, so the transfer has to stay at the end.
      const type = TransactionType.predictDeposit;
      return submitCalls(this.host, {
        from: address,
        transactions: transactions.map((call, index) => (index === transactions.length - 1 ? { ...call, type } : call)),
      });
    });
    // The id exists only after the submission. The properties are looked up by it when the deposit
    // ends.
    this.#depositAnalytics.set(started.transactionId, analyticsProperties);
    return started;
  }

  /** Claims all that the selected account has won. */
  async claimWithConfirmation(context?: PredictAnalyticsProperties): Promise<StartedTransaction> {
    const signer = this.accounts.getSigner();
    const { address } = signer;
    const positions = findByAddress(this.host.state.claimablePositions, address) ?? [];
    // Built while the claimable positions are still in the state; once the claim is confirmed they
    // are removed, and the market and count could no longer be told.
    this.#pendingClaimAnalytics.set(address.toLowerCase(), this.buildClaimAnalyticsProperties(context, positions));
    return this.#start('pendingClaims', address, QX_PREDICT_CLAIM, async () => {
      try {
        const { transactions, outcomeIds } = await this.host.provider.prepareClaim({ positions, signer });
        // Recorded before the submission, so the outcomes are already in the state when the first
        // hook or status change asks for the claim's positions.
        this.host.update(({ claimedOutcomeIds }) => setByAddress(claimedOutcomeIds, address, outcomeIds));
        return await submitCalls(this.host, { from: address, transactions });
      } catch (error) {
        // No transaction was created, so the failure is reported by address alone.
        if (error instanceof PendingResolutionError) this.trackClaimResolutionLagFailure({ address });
        if (error instanceof NothingToClaimError) {
          // The venue lists them for a while after they were claimed from another device.
          this.host.update(({ claimedOutcomeIds }) => setByAddress(claimedOutcomeIds, address, undefined));
          this.confirmClaim({ address });
        }
        // Rethrown even when nothing is left to claim, so that #submit restores the pending record
        // and reports the failed submission.
        throw error;
      }
    });
  }

  /** Shows the user a withdrawal, whose amount is chosen on the confirmation screen. */
  async prepareWithdraw(): Promise<StartedTransaction & { predictAddress: Hex }> {
    const signer = this.accounts.getSigner();
    try {
      const { transaction, predictAddress } = await this.host.provider.prepareWithdraw({ signer });
      const started = await submitCalls(this.host, { from: signer.address, transactions: [transaction] });
      // The amount is unknown until the user has confirmed; #beforeSignWithdraw replaces the zero.
      this.host.update((state) => {
        state.withdrawTransaction = { amount: 0 };
      });
      return { ...started, predictAddress };
    } catch (error) {
      // Withdrawals keep no pending record and do not pass through #start, so their failed
      // submission is reported here.
      this.orders.reports.trackFlowSubmissionFailureMetric({ transactionType: QX_PREDICT_WITHDRAW, error });
      throw error;
    }
  }

  /** A second press returns the request that is already open. */
  #start(
    record: 'pendingDeposits' | 'pendingClaims',
    address: Hex,
    ...rest: [transactionType: string, submit: () => Promise<StartedTransaction>]
  ): Promise<StartedTransaction> {
    const key = `${record} ${address}`;
    // #submit runs only when no request is open. A second press prepares and sends nothing, and
    // gets the promise of the first.
    const starting = this.#starting.get(key) ?? this.#submit(record, address, ...rest);
    this.#starting.set(key, starting);
    const forget = () => this.#starting.delete(key);
    // Handling both outcomes keeps this side chain from causing an unhandled rejection. The caller
    // still receives the error through the returned promise.
    starting.then(forget, forget);
    return starting;
  }

  async #submit(
    record: 'pendingDeposits' | 'pendingClaims',
    address: Hex,
    transactionType: string,
    submit: () => Promise<StartedTransaction>,
  ): Promise<StartedTransaction> {
    const note = (value: string | undefined) =>
      this.host.update((state) => setByAddress(state[record], address, value));
    // Kept in case this submission fails, since an earlier transaction may still be pending under
    // its batch id.
    const before = findByAddress(this.host.state[record], address);
    // Set before submitting, so that a hook or status change that comes before the batch id can
    // already be matched to the account.
    note(PENDING);
    try {
      const started = await submit();
      // The transaction may already have ended.
      if (findByAddress(this.host.state[record], address) === PENDING) note(started.batchId);
      return started;
    } catch (error) {
      // An old marker is not put back: it would match a transaction of any batch with no request
      // behind it. An old batch id is restored as it was.
      note(before === PENDING ? undefined : before);
      this.orders.reports.trackFlowSubmissionFailureMetric({ transactionType, error });
      throw error;
    }
  }

  /** The last change before signing: fills in the Safe wallet's call, or hands the transaction to the relayer. */
  async beforeSign({ transactionMeta }: { transactionMeta: TransactionMeta }): Promise<TransactionChange | undefined> {
    // Everything else takes the claim path, which returns undefined for a deposit and so leaves it
    // unchanged.
    if (getFlowType(transactionMeta) === 'withdraw') return this.#beforeSignWithdraw(transactionMeta);
    try {
      return await this.#beforeSignClaim(transactionMeta);
    } catch (error) {
      // Another phone has claimed since the user was asked.
      if (error instanceof NothingToClaimError) throw new NoLongerDueError('paid');
      throw error;
    }
  }

  async #beforeSignClaim(transactionMeta: TransactionMeta): Promise<TransactionChange | undefined> {
    // Undefined when the account has no pending claim. It throws when the batch differs or no
    // positions are left, which stops the signing.
    const claim = this.getPendingClaimContext(transactionMeta);
    if (!claim) {
      // This call only stands for those of a deposit wallet; sent by itself it would waste the owner's gas.
      const isPlaceholder = isSameAddress(transactionMeta.txParams.to ?? '', MATIC_CONTRACTS_V2.conditionalTokens);
      if (isPlaceholder && getFlowType(transactionMeta) === 'claim') throw new Error('The claim has ended already');
      return undefined;
    }
    const { provider } = this.host;
    // A change from the provider is final. Without one, the claim may need a Safe wallet's call,
    // which depends on the wallet's next nonce and has to wait for its turn.
    const change = await provider.beforeSignClaim({ transactionMeta, ...claim });
    if (change) return change;
    await this.#waitForTurn(transactionMeta);
    // Renewed only after the wait, because earlier calls may have used up the nonce of an older
    // signature. If nothing is renewed, the transaction is signed as it stands.
    const renewed = await provider.renewClaim({ transactionMeta, ...claim });
    return renewed && this.#replaceCall(transactionMeta, renewed);
  }

  async #beforeSignWithdraw(transactionMeta: TransactionMeta): Promise<TransactionChange> {
    // Must come before signWithdraw, whose signature for a Safe wallet is bound to the nonce at
    // that moment.
    await this.#waitForTurn(transactionMeta);
    const signer = this.#signerOf(transactionMeta);
    // Read before the call is replaced, because the inner transfer and its amount are gone from
    // the transaction afterwards.
    const callData = getWithdrawData(transactionMeta);
    const { amount, callData: data, to } = await this.host.provider.signWithdraw({ callData, signer });
    // Written as a negation so that NaN is refused too; a test for amount <= 0 would let it
    // through.
    if (!(amount > 0)) throw new Error(PREDICT_ERROR_CODES.WITHDRAW_FAILED);
    this.host.update((state) => {
      state.withdrawTransaction = { amount };
    });
    // Without a target there is no wallet call to fill in, so no gas has to be estimated for the
    // owner.
    if (!to) return { updateTransaction: leaveToRelayer };
    // Rejects for a call that would revert, before the transaction itself is changed.
    const { updateTransaction } = await this.#replaceCall(transactionMeta, { to, data });
    return {
      updateTransaction(transaction) {
        updateTransaction(transaction);
        // The amount cannot be read from a Safe wallet's call, so it is kept here.
        transaction.transferInformation = {
          contractAddress: MATIC_CONTRACTS_V2.legacyCollateral,
          amount: String(getSafeTransferAmountRaw(callData)),
        };
      },
    };
  }

  /**
   * Waits for earlier calls of the Safe wallet: two that are signed at once use the same nonce, and the second would
   * revert at the owner's cost.
   */
  async #waitForTurn({ id, txParams: { from } }: TransactionMeta): Promise<void> {
    // Calls with an external signature do not count, since the relayer sends them. An approved
    // call counts only once it has taken its turn: if two approved calls are both waiting here,
    // neither blocks the other, and the one that looks first goes ahead.
    const isBefore = (other: TransactionMeta) =>
      other.id !== id &&
      !other.isExternalSign &&
      isPredictTransaction(other) &&
      CALLS_OF_WALLET.includes(getFlowType(other)) &&
      (UNDER_WAY.includes(other.status) ||
        (other.status === TransactionStatus.approved && this.#tookTurn.has(other.id)));
    const search = { searchCriteria: { chainId: PREDICT_BALANCE_CHAIN_ID, from } } as const;
    // Sixty looks, each followed by a second's pause, give up after about a minute without
    // anything being signed.
    for (let looks = 0; looks < MOST_LOOKS; looks++) {
      if (!this.host.messenger.call('TransactionController:getTransactions', search).some(isBefore)) {
        // No await lies between the look and this line, so two waiting transactions cannot both
        // pass. The next one finds this id here even while the status is still approved.
        this.#tookTurn.add(id);
        return;
      }
      await wait(1000);
    }
    throw new Error('An earlier call of the trading wallet is still under way');
  }

  /** Rejects if the call would revert, since the owner pays for its gas. */
  async #replaceCall(
    transactionMeta: TransactionMeta,
    { to, data }: { to: Hex; data: Hex },
  ): Promise<TransactionChange> {
    const { networkClientId, txParams } = transactionMeta;
    // The same sender, target and data that will be sent, so the simulation speaks for the real
    // call.
    const call = { from: txParams.from, to, data, value: '0x0' as const };
    const { gas, simulationFails } = await this.host.messenger.call(
      'TransactionController:estimateGas',
      call,
      networkClientId,
    );
    // The error carries the code of the flow, for example the failed withdrawal for a withdrawal.
    if (simulationFails) {
      const flow = TERMINAL_FLOWS[getFlowType(transactionMeta) ?? 'claim'];
      throw new Error(flow?.failure ?? PREDICT_ERROR_CODES.UNKNOWN_ERROR);
    }
    // Number also reads hex: 0x30d40 is 200000, which the reserve raises to 300000.
    // SAFE_EXEC_GAS_LIMIT is the lower bound and is used when it is higher than that.
    const limit = toHex(Math.max(Math.ceil(Number(gas) * GAS_RESERVE), SAFE_EXEC_GAS_LIMIT));
    return {
      updateTransaction(transaction) {
        // Both gas fields get the same limit, so it does not matter which of them is read later.
        Object.assign(transaction.txParams, { to, data, gas: limit, gasLimit: limit });
        // The single call now does the work of the inner ones, which must not remain listed beside
        // it.
        delete transaction.nestedTransactions;
      },
    };
  }

  /** Before a deposit, makes sure that the trading wallet is deployed; before a withdrawal, that it holds enough. */
  async beforePublish(transactionMeta: TransactionMeta): Promise<void> {
    if (getFlowType(transactionMeta) === 'withdraw') {
      // If #replaceCall has run, the inner transfer is gone and this is the data of the wallet's
      // own call, in which no recipient of a transfer is found.
      const callData = getWithdrawData(transactionMeta);
      // A Safe wallet has its own call here, which already includes its money.
      if (!getErc20TransferRecipient(callData)) return;
      const amount = getSafeTransferAmountRaw(callData);
      await this.host.provider.bringMoneyForWithdraw({ signer: this.#signerOf(transactionMeta), amount });
      return;
    }
    // Passed as a function, so the signer is looked up only if the provider asks for it.
    const getSigner = (address: Hex) => this.accounts.getSigner(address);
    await this.host.provider.beforePublishDepositWalletDeposit({ transactionMeta, getSigner });
  }

  /** Sends the transaction through the relayer if possible. Without a hash, the transaction itself has to be sent. */
  async publish(transactionMeta: TransactionMeta): Promise<{ transactionHash?: Hex }> {
    // Noted with the transaction controller and not in this object, because resume has to continue
    // from the stored batch after a restart.
    const note = (submission: Pick<RelaySubmission, 'batch' | 'isHandedOver' | 'uuid'>) =>
      this.host.messenger.call('TransactionController:noteRelaySubmission', transactionMeta.id, {
        by: 'predict',
        time: Date.now(),
        ...submission,
      });
    // Signing and handing over are noted separately, so that after a restart it is known how far
    // the batch had come. The uuid is added only if there is one.
    const following: Pick<DepositWalletBatch, 'onHandedOver' | 'onSigned'> = {
      onSigned: (batch) => note({ batch }),
      onHandedOver: (batch, uuid) => note({ batch, isHandedOver: true, ...(uuid && { uuid }) }),
    };
    if (getFlowType(transactionMeta) === 'withdraw') {
      // Without an external signature the transaction holds the Safe wallet's call, which the
      // owner's account sends itself. The empty result says so.
      if (!transactionMeta.isExternalSign) return {};
      const callData = getWithdrawData(transactionMeta);
      const signer = this.#signerOf(transactionMeta);
      return this.host.provider.publishWithdraw({ callData, signer, ...following });
    }
    // Undefined for a deposit, which is then sent as an ordinary transaction.
    const claim = this.getPendingClaimContext(transactionMeta);
    if (!claim) return {};
    return this.host.provider.publishClaim({ transactionMeta, ...claim, ...following });
  }

  /** Follows a batch that was given to the relayer before the app restarted. */
  async resume({ relay }: TransactionMeta): Promise<{ transactionHash: Hex }> {
    // Only the batch is required. The uuid may be missing, since a batch is first noted without
    // one.
    if (!relay?.batch) throw new Error('Nothing was given to the relayer');
    return { transactionHash: await followDepositWalletBatch(relay.batch, relay.uuid) };
  }

  #signerOf({ txParams: { from } }: TransactionMeta): PredictSigner {
    return this.accounts.getSigner(from);
  }

  /**
   * Compares flow, account and batch. A transaction without a sender fits every account, and while
   * the marker is stored the batch is not compared, because its id is not known yet.
   */
  isPendingDepositTransaction(transactionMeta: TransactionMeta): boolean {
    const { batchId, txParams } = transactionMeta;
    const type = getFlowType(transactionMeta);
    if (type !== 'deposit' && type !== 'depositAndOrder') return false;
    return Object.entries(this.host.state.pendingDeposits).some(
      ([address, value]) =>
        (!txParams.from || isSameAddress(address, txParams.from)) &&
        (value === PENDING || (batchId !== undefined && batchId === value)),
    );
  }

  /**
   * Finds the pending claim that a transaction belongs to. Undefined means that there is none; an
   * error means that there is one but that it must not go on.
   */
  getPendingClaimContext(transactionMeta: TransactionMeta): PendingClaimContext | undefined {
    const { batchId, txParams } = transactionMeta;
    const senderAddress = txParams.from;
    if (getFlowType(transactionMeta) !== 'claim' || !senderAddress) return undefined;
    const { pendingClaims } = this.host.state;
    // The state may spell the address in another letter case, so the keys are compared instead of
    // being looked up.
    const matchedAddress = Object.keys(pendingClaims).find((key) => isSameAddress(key, senderAddress));
    const pendingValue = matchedAddress && pendingClaims[matchedAddress];
    if (!matchedAddress || !pendingValue) return undefined;
    // Keeps a transaction of another batch from being signed for the current claim. With 0x1
    // recorded, batch 0x2 throws, while a transaction without a batch id passes.
    if (pendingValue !== PENDING && batchId && batchId !== pendingValue) {
      throw new Error('Pending claim batch does not match transaction batch');
    }
    const positions = findClaimedPositions(this.host.state, matchedAddress);
    if (positions.length === 0) throw new NothingToClaimError('No claimable positions found for pending claim');
    const signer = this.accounts.getSigner(senderAddress);
    // The positions go out as a new array, so a callee that reorders it does not affect the list
    // it came from.
    return { senderAddress, matchedAddress, pendingValue, positions: [...positions], signer };
  }

  /** Receives every change of every transaction, often twice. */
  handleTransactionStatusUpdate(event: { transactionMeta: TransactionMeta }): void {
    // A sped-up copy is traced back to its original, whose id is used from here on. A copy that is
    // not confirmed gives undefined and is ignored.
    const first = this.#findFirstForm(event.transactionMeta);
    if (!first) return;
    // The reverse case: the original reports a drop although its replacement went through. Both
    // ways lead to the same id and status, which is then told once.
    const transactionMeta = this.#withEndOfFasterForm(first);
    const type = getFlowType(transactionMeta);
    const senderAddress = transactionMeta.txParams.from;
    const status = FLOW_STATUSES[transactionMeta.status];
    if (!type || !senderAddress || !status || transactionMeta.paysFor) return;
    // Submission is told only for deposits. A submitted claim or withdrawal stays silent until it
    // ends.
    if (status === 'depositing' && type !== 'deposit' && type !== 'depositAndOrder') return;
    // Read before #end, which removes the claimed positions that the expected winnings are
    // computed from.
    const amount = this.getTransactionAmount({ type, status, transactionMeta, address: senderAddress });
    // A claim with wrong arguments destroys the shares without a payment, and still succeeds on chain.
    const isWorthless =
      type === 'claim' && status === 'confirmed' && !amount && this.getClaimAmountByAddress(senderAddress) > 0;
    // If 12 dollars were expected and the confirmed claim brought 0, it is told as failed. #end
    // then skips #settle, so the positions stay in the state.
    const told = isWorthless ? 'failed' : status;
    // Only the last status is compared, so a drop told as failed can still be followed by
    // confirmed once the replacement is found.
    if (this.#toldStatuses.get(transactionMeta.id) === told) return;
    // Noted before the work below, so that the same status arriving in the middle of it is not
    // handled again.
    this.#toldStatuses.set(transactionMeta.id, told);

    const isTerminal = told !== 'approved' && told !== 'depositing';
    // Done before publishing, so that listeners already see the state after the ending.
    if (isTerminal) this.#end(type, told, amount, transactionMeta);
    this.host.messenger.publish('PredictController:transactionStatusChanged', {
      type,
      status: told,
      senderAddress,
      transactionId: transactionMeta.id,
      ...(amount !== undefined && { amount }),
      ...(told === 'failed' && transactionMeta.error && { transactionError: transactionMeta.error }),
    });
  }

  /**
   * For a sped-up transaction, returns the original one, which may have been marked as dropped before the replacement
   * was found.
   */
  #findFirstForm(transactionMeta: TransactionMeta): TransactionMeta | undefined {
    const { id, status, type } = transactionMeta;
    if (type !== TransactionType.retry) return transactionMeta;
    // Until the copy is confirmed, the original may still be the one that goes through.
    if (status !== TransactionStatus.confirmed) return undefined;
    const search = { searchCriteria: { replacedById: id, status: TransactionStatus.dropped } };
    return this.host.messenger
      .call('TransactionController:getTransactions', search)
      .find((other) => isPredictTransaction(other) && other.type !== type && findReplacement(other, [transactionMeta]));
  }

  #withEndOfFasterForm(transactionMeta: TransactionMeta): TransactionMeta {
    const { replacedById: id, status } = transactionMeta;
    // A drop without a replacement is a real failure and keeps its status.
    if (status !== TransactionStatus.dropped || !id) return transactionMeta;
    const found = this.host.messenger.call('TransactionController:getTransactions', { searchCriteria: { id } });
    const faster = findReplacement(transactionMeta, found);
    if (!faster) return transactionMeta;
    const { error, hash, txReceipt } = faster;
    // Id, type and calls stay those of the original, because the flow, its amount and its
    // analytics are found by them.
    return { ...transactionMeta, error, hash, status: faster.status, txReceipt };
  }

  /**
   * Runs an ending in a fixed order: analytics, then the state, then the follow-up of a success or
   * the failure of an order that was waiting for the deposit.
   */
  #end(type: FlowType, status: FlowStatus, amount: number | undefined, transactionMeta: TransactionMeta): void {
    const { batchId, id, txParams } = transactionMeta;
    const address = txParams.from;
    if (type === 'claim') this.trackClaimTransactionOutcome({ status, amount, address, transactionMeta });
    else this.trackTerminalFlowOutcomeMetric({ type, status, amount, transactionMeta });

    const isConfirmed = status === 'confirmed';
    const forget = (pending: Record<string, string>) => {
      // A newer transaction may be pending.
      if (!batchId || findByAddress(pending, address) === batchId) setByAddress(pending, address, undefined);
    };
    this.host.update((state) => {
      if (type === 'claim') forget(state.pendingClaims);
      else if (type === 'deposit') forget(state.pendingDeposits);
      else if (type === 'withdraw') state.withdrawTransaction = null;
      // The stored balance predates the movement, so it is cleared and not corrected by the
      // amount.
      if (isConfirmed) setByAddress(state.balances, address, undefined);
    });
    if (isConfirmed) this.#settle(type, amount, transactionMeta);
    else if (type === 'depositAndOrder') {
      // The waiting order will not get its money, so it has to fail as well. The last argument
      // separates the user's rejection from a real failure.
      const reason = transactionMeta.error?.message ?? PREDICT_ERROR_CODES.DEPOSIT_FAILED;
      this.orders.failPendingPayment(address, id, reason, status === 'rejected');
    }
  }

  /**
   * What follows a success: a claim removes its positions, a deposit syncs the allowance, and a
   * deposit with an order then places that order. For a withdrawal, the note to the provider is
   * enough.
   */
  #settle(type: FlowType, amount: number | undefined, transactionMeta: TransactionMeta): void {
    const { id, txParams } = transactionMeta;
    const address = txParams.from;
    this.host.provider.noteMoneyMoved({ ownerAddress: address });
    if (type === 'claim') this.confirmClaim({ address });
    if (type !== 'deposit' && type !== 'depositAndOrder') return;
    const synced = this.syncDepositWalletBalanceAllowanceIfNeeded({ transactionMeta, address });
    if (type === 'deposit') return;
    // The order waits for the sync. Since the sync handles its own errors, the order is placed
    // even if it failed, and the catch receives errors of the placement.
    synced
      .then(() => this.orders.placePendingOrder(address, id, amount))
      .catch((error) => this.host.reportError(error, 'placeOrder', { transactionId: id }));
  }

  /** In dollars. */
  getTransactionAmount({
    type,
    status,
    transactionMeta,
    address,
  }: {
    type: FlowType;
    status: FlowStatus;
    transactionMeta: TransactionMeta;
    address: string;
  }): number | undefined {
    const isConfirmed = status === 'confirmed';
    if (type === 'claim') {
      // A confirmed claim counts what really arrived, and missing token changes count as zero,
      // which is how a worthless claim is noticed. In any other status the expected winnings serve
      // as an estimate.
      return isConfirmed
        ? (getActualClaimAmount(transactionMeta, { treatMissingRelevantTokenChangesAsZero: true }) ?? 0)
        : (getActualClaimAmount(transactionMeta) ?? this.getClaimAmountByAddress(address));
    }
    // Deposits and withdrawals have no amount until they are confirmed.
    if (!isConfirmed) return undefined;
    if (type === 'deposit' || type === 'depositAndOrder') {
      return getDepositedAmount(transactionMeta, listCalls(transactionMeta).at(-1)?.data);
    }
    if (type !== 'withdraw') return undefined;
    // The state only holds the latest withdrawal, which may be another one by now.
    const withdrawn = readWithdrawnAmount(transactionMeta);
    if (withdrawn !== undefined) return withdrawn;
    // Used when neither the noted amount nor the transfer can be read. A missing value turns into
    // NaN and then undefined, so it is not reported as zero.
    const receiving = Number(transactionMeta.assetsFiatValues?.receiving);
    return Number.isNaN(receiving) ? undefined : receiving;
  }

  /**
   * Computed from the state as it is now, so it has to be asked before confirmClaim removes the
   * positions.
   */
  getClaimAmountByAddress(address: string): number {
    return getValueOfWinnings(findClaimedPositions(this.host.state, address));
  }

  /** Removes the claimed positions at once. */
  confirmClaim({ address = this.accounts.getEvmAccountAddress() }: { address?: string } = {}): void {
    if (!address) return;
    const positions = findClaimedPositions(this.host.state, address);
    if (positions.length === 0) return;
    const claimable = findByAddress(this.host.state.claimablePositions, address) ?? [];
    // This compares object references, not ids, so both lists have to come from the same state,
    // before the update below.
    const rest = claimable.filter((position) => !positions.includes(position));
    this.host.provider.confirmClaim({ positions, signer: this.accounts.getSigner(address as Hex) });
    this.host.update(({ claimablePositions }) => setByAddress(claimablePositions, address, rest));
  }

  /** Never rejects. */
  async syncDepositWalletBalanceAllowanceIfNeeded({
    transactionMeta,
    address,
  }: {
    transactionMeta: TransactionMeta;
    address: Hex;
  }): Promise<void> {
    try {
      // Inside the try, so that an error from here does not reject the promise either.
      const signer = this.accounts.getSigner(address);
      await this.host.provider.syncDepositWalletBalanceAllowanceForDepositTransaction({ transactionMeta, signer });
    } catch (error) {
      const { id: transactionId } = transactionMeta;
      const details = { error: toErrorMessage(error), transactionId };
      log('PredictController: Deposit wallet balance-allowance sync failed', details);
      const extras = { operation: 'deposit_wallet_balance_allowance_sync', transactionId };
      this.host.reportError(error, 'syncDepositWalletBalanceAllowanceIfNeeded', extras);
    }
  }

  buildClaimAnalyticsProperties(
    base: PredictAnalyticsProperties = {},
    positions: readonly PredictPositionRecord[] = [],
  ): PredictAnalyticsProperties {
    const { BACKGROUND } = PredictEventValues.ENTRY_POINT;
    const [first] = positions;
    // Two positions in one market name that market; positions in different markets name none.
    // Without positions, first is undefined and the count is left out too.
    const isOneMarket = first && positions.every(({ marketId }) => marketId === first.marketId);
    // The order of the spreads matters: the base may override the entry point and the market, but
    // not the transaction type or a count taken from the positions.
    return {
      entryPoint: BACKGROUND,
      ...(isOneMarket && { marketId: first.marketId, marketTitle: first.title }),
      ...base,
      transactionType: QX_PREDICT_CLAIM,
      ...(first && { claimablePositionsCount: positions.length }),
    };
  }

  trackClaimTransactionOutcome({
    status,
    amount,
    address,
    transactionMeta,
  }: {
    status: FlowStatus;
    amount: number | undefined;
    address: string;
    transactionMeta: TransactionMeta;
  }): void {
    // Checked before the analytics are taken, since a second report would find them already
    // removed.
    if (this.#claimTerminalEmitted.has(transactionMeta.id)) return;
    this.#claimTerminalEmitted.add(transactionMeta.id);
    const tradeStatus = TRADE_STATUSES[status] ?? PredictTradeStatus.FAILED;
    // A worthless claim is reported with an amount of zero and, if the transaction carries no
    // error, with the unknown error as its reason.
    this.orders.reports.trackPredictOrderEvent({
      status: tradeStatus,
      analyticsProperties: this.#takeClaimAnalytics(address),
      ...(amount !== undefined && { amountUsd: amount }),
      ...(tradeStatus === PredictTradeStatus.FAILED && {
        failureReason: transactionMeta.error?.message ?? PREDICT_ERROR_CODES.UNKNOWN_ERROR,
      }),
    });
  }

  trackClaimResolutionLagFailure({ transactionId, address }: { transactionId?: string; address?: string }): void {
    // Whichever method reports a transaction id first wins. Without an id, as in
    // claimWithConfirmation, there is nothing to compare and the failure is reported.
    if (transactionId && this.#claimTerminalEmitted.has(transactionId)) return;
    if (transactionId) this.#claimTerminalEmitted.add(transactionId);
    this.orders.reports.trackPredictOrderEvent({
      status: PredictTradeStatus.FAILED,
      analyticsProperties: this.#takeClaimAnalytics(address ?? this.accounts.requireEvmAccountAddress()),
      failureReason: PredictEventValues.CLAIM_FAILURE_REASON.PENDING_RESOLUTION,
    });
  }

  #takeClaimAnalytics(address: string): PredictAnalyticsProperties {
    const key = address.toLowerCase();
    // The map lives in memory only, so a claim that ends after a restart gets the default
    // background properties.
    const kept = this.#pendingClaimAnalytics.get(key) ?? this.buildClaimAnalyticsProperties();
    // Removed so that a later claim of the account does not inherit them.
    this.#pendingClaimAnalytics.delete(key);
    return kept;
  }

  trackTerminalFlowOutcomeMetric({
    type,
    status,
    amount,
    transactionMeta,
  }: {
    type: FlowType;
    status: FlowStatus;
    amount: number | undefined;
    transactionMeta: TransactionMeta;
  }): void {
    const flow = TERMINAL_FLOWS[type];
    const tradeStatus = TRADE_STATUSES[status];
    // Claims and unfinished statuses stop here, before the key is marked as reported.
    if (!flow || !tradeStatus) return;
    const { transactionType, failure } = flow;
    const key = `${transactionMeta.id}:${transactionType}`;
    if (this.#flowTerminalMetricEmitted.has(key)) return;
    this.#flowTerminalMetricEmitted.add(key);
    // The properties are undefined for a withdrawal, because only depositWithConfirmation fills
    // that map.
    this.orders.reports.trackPredictFlowMetric({
      transactionType,
      status: tradeStatus,
      analyticsProperties: this.#depositAnalytics.get(transactionMeta.id),
      ...(amount !== undefined && { amountUsd: amount }),
      ...(tradeStatus === PredictTradeStatus.FAILED && { failureReason: transactionMeta.error?.message ?? failure }),
    });
  }
}

/** In dollars: the amount stored with the transaction, else that of its transfer. */
function readWithdrawnAmount(transactionMeta: TransactionMeta): number | undefined {
  // Looked at first, because after #replaceCall the data holds the wallet's call and no plain
  // transfer. The text is a whole number of raw token units, as #beforeSignWithdraw writes it.
  const noted = transactionMeta.transferInformation?.amount;
  if (typeof noted === 'string') return toDollars(BigInt(noted));
  // If the data cannot be read as a transfer, the caller falls back to the fiat value.
  try {
    return getSafeTransferAmount(getWithdrawData(transactionMeta));
  } catch {
    return undefined;
  }
}

/**
 * Prefers the inner call that is marked as the withdrawal, then the transaction's own data, then
 * empty data. Lowercase does not change the value of hex.
 */
function getWithdrawData(transactionMeta: TransactionMeta): string {
  const call = listCalls(transactionMeta).find(({ type }) => type === TransactionType.predictWithdraw);
  return (call?.data ?? transactionMeta.txParams.data ?? '0x').toLowerCase();
}
