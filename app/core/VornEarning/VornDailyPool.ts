/*
 * Keeps one wallet's view of the daily pool, and sends the transactions that turn its dollar
 * balance into VORN in the wallet. `load` reads the pool's config and a snapshot, then starts the
 * records and the search for an unfinished step without waiting for them. The steps go through
 * `#run`, which admits one at a time, puts the outcome into the state and loads again. Callers
 * learn of failures from the state's error fields, not from rejected promises. Numbered requests
 * keep a slow answer from replacing a newer one.
 */
import { areAddressesEqual, type Hex, isSameHex } from '@nembra/primitives';
import { isFinalStatus, type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import {
  getVornDailyPoolScope,
  isRejectedSession,
  supportsVornDailyPoolWalletWithdrawal,
  VORN_DAILY_POOL_ABI,
  type VornDailyPoolConfig,
  VornDailyPoolError,
  type VornDailyPoolRecord,
  type VornDailyPoolScope,
} from '@nembra/vorn-protocol';
import { decodeFunctionData } from 'viem';
import { EngineHolder } from '~/core/Engine/holder';
import { requireVornNetworkClient } from '~/core/VornNetwork';
import { type VornWalletContext, VornWalletStore, type VornWalletWatch } from '~/core/VornWallet';
import { isVornAppForeground, requireVornContracts } from '~/core/VornWorkflows';
import { withVornReadTimeout } from '~/util/vorn';
import {
  buildVornDailyPoolAdvanceCursor,
  buildVornDailyPoolWalletWithdrawal,
  buildVornDailyPoolWithdrawal,
  getVornDailyPoolAccount,
  getVornDailyPoolConfig,
  getVornDailyPoolOutput,
  getVornDailyPoolRecordsPage,
  readVornDailyPoolSnapshot,
  scopeVornDailyPoolSnapshot,
  type VornDailyPoolSnapshot,
  type VornDailyPoolTransaction,
} from '~/util/vorn/earning';
import {
  getTrackedTransaction,
  requireVornDelivery,
  submitVornTransaction,
  type VornEarningStep,
  VornShortfallError,
  VornTransactionFailedError,
  VornTransactionPendingError,
  waitForSuccessfulVornTransaction,
} from '~/util/vorn/transactions';
import { describeStep, isVornOutcomeOpen, toShownError } from './outcome';

/**
 * `redeem` turns dollars into VORN. Newer pools keep that VORN in the contract until `withdraw`,
 * while older ones pay it out at once. `advance` moves no VORN, so its step has no `vornRaw`.
 */
export type VornPoolAction = 'redeem' | 'withdraw' | 'advance';
type PoolStep = { action: VornPoolAction; vornRaw?: bigint };

/** What a redeemed amount of dollars gives, and for which fee. */
export type VornPoolQuote = { amountUWad: bigint; vornOut: bigint; snapshot: VornDailyPoolSnapshot };

export type VornDailyPoolState = {
  /** Undefined until it is known; null if the programme has no pool. */
  metadata?: VornDailyPoolConfig | null;
  snapshot?: VornDailyPoolSnapshot;
  isLoading: boolean;
  loadError?: Error;
  quote?: VornPoolQuote;
  isQuoting: boolean;
  quoteError?: Error;
  /**
   * Set while a step runs; it also serves as the lock against a second one.
   */
  action?: VornPoolAction;
  error?: Error;
  /**
   * The hash of a sent step whose end is not known yet. It outlives a wait that gave up, and is
   * cleared once the outcome is certain. `submittedScope` names the pool business it belongs to.
   */
  submittedHash?: string;
  submittedScope?: string;
  /** The last step that has succeeded. */
  completed?: PoolStep;
  records: VornDailyPoolRecord[];
  recordsNextCursor?: string;
  recordsRefreshing: boolean;
  recordsLoadingMore: boolean;
  recordsError: boolean;
  recordsIndexing: boolean;
  recordsLoaded: boolean;
  recordsSessionRejected: boolean;
};

const RECORDS_TIMEOUT_MS = 8000;

/**
 * Contains each of the records' fields, so that spreading it leaves nothing from an earlier
 * business behind.
 */
const NO_RECORDS = {
  records: [],
  recordsNextCursor: undefined,
  recordsRefreshing: false,
  recordsLoadingMore: false,
  recordsError: false,
  recordsIndexing: false,
  recordsLoaded: false,
  recordsSessionRejected: false,
};

/** The wallet's balance in the programme's daily pool, and the steps that bring it to the wallet. */
export class VornDailyPool extends VornWalletStore<VornDailyPoolState> {
  #loading: Promise<void> | undefined;
  #lastQuestion = 0;
  /**
   * The scope and page being loaded at the moment, or undefined when none is; a repeated request
   * for the same page is dropped.
   */
  #recordsKey: string | undefined;
  #lastRecordsLoad = 0;
  #isFollowing = false;

  constructor(context: VornWalletContext, watch: VornWalletWatch) {
    super(context, watch, { isLoading: false, isQuoting: false, ...NO_RECORDS });
  }

  load = (): Promise<void> => {
    // Callers during a running load share its promise. It is forgotten when the load ends, so the
    // next call reads afresh.
    this.#loading ??= this.#load().finally(() => {
      this.#loading = undefined;
    });
    return this.#loading;
  };

  async #load(): Promise<void> {
    if (!this.isCurrent()) return;
    this.set({ isLoading: true });
    try {
      // `null` records that the programme has no pool, which differs from undefined, where the
      // answer is still unknown.
      const metadata = (await withVornReadTimeout(() => getVornDailyPoolConfig(this.context.config))) ?? null;
      const before = this.state.metadata;
      // The shown balances belong to another business.
      if (before && (!metadata || getVornDailyPoolScope(before) !== getVornDailyPoolScope(metadata))) {
        this.set({ snapshot: undefined, quote: undefined, ...NO_RECORDS });
      }
      // Set before the records are requested, because `loadRecords` drops answers whose scope is
      // not that of `state.metadata`.
      this.set({ metadata });
      if (metadata) {
        this.set({ snapshot: await this.#readSnapshot(metadata, 0n), loadError: undefined });
        this.loadRecords(metadata);
        // Must not be awaited: at its end `#followPending` waits for `#loading`, which is this
        // very load, so both would wait for ever.
        this.#followPending(metadata);
      }
    } catch (error) {
      this.set({ loadError: toShownError(error) });
    }
    this.set({ isLoading: false });
  }

  /** Requests a quote for the amount; undefined clears it. Only the answer to the last request counts. */
  async quote(amountUWad: bigint | undefined): Promise<void> {
    // Counted also when the amount is cleared, so that a running request can no longer bring its
    // quote back. If 40 and then 10 are asked for, the answer to 40 has number 1, no longer
    // matches 2, and is ignored.
    const question = ++this.#lastQuestion;
    const { metadata } = this.state;
    this.set({ quote: undefined, quoteError: undefined, isQuoting: Boolean(amountUWad && metadata) });
    if (!amountUWad || !metadata) return;
    try {
      const quote = await this.#readQuote(metadata, amountUWad);
      if (question === this.#lastQuestion) this.set({ quote, isQuoting: false });
    } catch (error) {
      if (question === this.#lastQuestion) this.set({ quoteError: toShownError(error), isQuoting: false });
    }
  }

  /** Redeems on the terms of the shown quote. */
  redeem = (): Promise<void> =>
    this.#run('redeem', async (pool) => {
      const { config, wallet } = this.context;
      const { quote } = this.state;
      if (!quote) throw new VornDailyPoolError('QUOTE_EXPIRED');
      // The shown quote is checked before the new one is read, because it must be valid on its own.
      const transaction = buildVornDailyPoolWithdrawal(config, pool, wallet, quote.snapshot, quote.amountUWad);
      await requireVornContracts(config);
      const current = await this.#readQuote(pool, quote.amountUWad);
      // Any difference counts, even one in the user's favour, since the transaction was built from
      // the shown quote.
      const isSame =
        current.vornOut === quote.vornOut &&
        current.snapshot.feeVersion === quote.snapshot.feeVersion &&
        current.snapshot.quotedFeeWei === quote.snapshot.quotedFeeWei;
      if (!isSame) {
        // Shows the new terms, so that a further `redeem` can accept them.
        this.set({ quote: current });
        throw new VornDailyPoolError('QUOTE_EXPIRED');
      }
      // Read before sending, as the base for what the redemption adds.
      const heldRaw = await this.#readRedeemed(pool);
      const txHash = await this.#submit(pool, transaction, 'redeem', quote.vornOut);
      this.set({ quote: undefined });
      await this.#requireDelivered(pool, { action: 'redeem', vornRaw: quote.vornOut }, txHash);
      // A failed read counts as full growth, so a confirmed step is not reported as short for lack
      // of an answer. With 5 VORN held and 80 quoted, a new balance of 85 is complete, 65 is a
      // shortfall with 60 received, and 0 gives -5, which is left alone.
      const grownRaw = (await this.#readRedeemed(pool).catch(() => heldRaw + quote.vornOut)) - heldRaw;
      // If the balance has fallen, another phone has withdrawn something meanwhile.
      if (canTakeVornOut(pool) && grownRaw >= 0n && grownRaw < quote.vornOut) {
        throw new VornShortfallError(txHash, { raw: grownRaw, decimals: config.vornDecimals, symbol: 'VORN' });
      }
      return quote.vornOut;
    });

  /** Withdraws everything that was redeemed from the pool. */
  withdrawToWallet = (): Promise<void> =>
    this.#run('withdraw', async (pool) => {
      const { config, wallet } = this.context;
      // A new snapshot instead of the shown one, so that the amount includes what was redeemed
      // since the last load.
      const snapshot = await this.#readSnapshot(pool, 0n);
      const amount = snapshot.withdrawableVORN ?? 0n;
      const transaction = buildVornDailyPoolWalletWithdrawal(config, pool, wallet, snapshot, amount);
      const txHash = await this.#submit(pool, transaction, 'take-out', amount);
      await this.#requireDelivered(pool, { action: 'withdraw', vornRaw: amount }, txHash);
      return amount;
    });

  advanceCursor = (): Promise<void> =>
    this.#run('advance', async (pool) => {
      const { config, wallet } = this.context;
      const snapshot = await this.#readSnapshot(pool, 0n);
      await this.#submit(pool, buildVornDailyPoolAdvanceCursor(config, pool, wallet, snapshot), 'advance');
      return undefined;
    });

  /** Loads the first page, or the one after `cursor`. Only the last load counts. */
  async loadRecords(scope: VornDailyPoolScope, cursor?: string): Promise<void> {
    if (!this.isCurrent()) return;
    const scopeKey = getVornDailyPoolScope(scope);
    const key = `${scopeKey}:${cursor ?? 'first'}`;
    if (this.#recordsKey === key) return;
    this.#recordsKey = key;
    const load = ++this.#lastRecordsLoad;
    // An answer counts only if the pool is still the same business, no later load has begun and
    // the store is still current. Errors are judged in the same way.
    const counts = () => {
      const { metadata } = this.state;
      const isSameScope = metadata && getVornDailyPoolScope(metadata) === scopeKey;
      return isSameScope && load === this.#lastRecordsLoad && this.isCurrent();
    };
    this.set({ recordsRefreshing: !cursor, recordsLoadingMore: Boolean(cursor), recordsError: false });
    try {
      const read = () => this.withSession((session) => getVornDailyPoolRecordsPage(scope, session, { cursor }));
      const { items, nextCursor, ledgerRefreshing } = await withVornReadTimeout(read, RECORDS_TIMEOUT_MS);
      if (!counts()) return;
      // The first page starts from an empty map and so replaces the list; a later one starts from
      // the shown records. A record that arrives again overwrites its old entry in place and is
      // not doubled.
      const records = new Map((cursor ? this.state.records : []).map((record) => [record.id, record]));
      for (const record of items) records.set(record.id, record);
      // A next cursor equal to the one just used counts as the end, or the same page would be
      // offered again and again.
      this.set({
        records: [...records.values()],
        recordsNextCursor: nextCursor && nextCursor !== cursor ? nextCursor : undefined,
        recordsRefreshing: false,
        recordsLoadingMore: false,
        recordsIndexing: ledgerRefreshing,
        recordsLoaded: true,
        recordsSessionRejected: false,
      });
    } catch (error) {
      if (!counts()) return;
      this.set({
        recordsError: true,
        recordsSessionRejected: isRejectedSession(error),
        recordsRefreshing: false,
        recordsLoadingMore: false,
      });
    } finally {
      // A later load may have stored its own key by now, which must stay.
      if (this.#recordsKey === key) this.#recordsKey = undefined;
    }
  }

  /**
   * Output and fee come from the same snapshot, read for this amount, so they belong together.
   */
  async #readQuote(pool: VornDailyPoolConfig, amountUWad: bigint): Promise<VornPoolQuote> {
    const snapshot = await this.#readSnapshot(pool, amountUWad);
    return { amountUWad, snapshot, vornOut: getVornDailyPoolOutput(snapshot, amountUWad) };
  }

  /**
   * Reads the contract before the back end, so that the back end's data about the account is not older than the
   * contract's.
   */
  async #readSnapshot(pool: VornDailyPoolConfig, amountUWad: bigint): Promise<VornDailyPoolSnapshot> {
    const { provider } = await requireVornNetworkClient(this.context.config, true, this.assertCurrent);
    const read = async () => {
      const snapshot = await readVornDailyPoolSnapshot(provider, pool, this.context.wallet, amountUWad);
      // Only a pool with `newBusinessOnly` needs the back end's account, and with it a session.
      const account = pool.newBusinessOnly
        ? await this.withSession((session) => getVornDailyPoolAccount(pool, session))
        : undefined;
      return scopeVornDailyPoolSnapshot(pool, snapshot, account);
    };
    return read().catch((error) => {
      // A day may have been booked between the two reads.
      const isOutOfStep = error instanceof VornDailyPoolError && error.code === 'ACCOUNT_UNAVAILABLE';
      // The second attempt runs outside this `catch`, so a snapshot is read twice at most.
      return isOutOfStep ? read() : Promise.reject(error);
    });
  }

  async #run(action: VornPoolAction, work: (pool: VornDailyPoolConfig) => Promise<bigint | undefined>): Promise<void> {
    const { metadata } = this.state;
    // No `await` lies between this check and setting `action`, so of two calls in a row the second
    // returns without effect.
    if (!metadata || this.state.action) return;
    this.set({ action, error: undefined, completed: undefined });
    try {
      this.assertCurrent();
      // Also finds a transaction that an earlier run has sent. A new step beside it would be built
      // on a balance that is about to change.
      const pending = this.#findPending(metadata);
      if (pending) throw new VornTransactionPendingError(pending.hash);
      const vornRaw = await work(metadata);
      this.set({ completed: { action, vornRaw } });
    } catch (error) {
      this.set({ error: toPoolError(error) });
    }
    // Cleared before loading, because `#followPending` does nothing while an action is set. A step
    // whose wait gave up is then followed from that load on.
    this.set({ action: undefined });
    // A load that began before this step does not contain its result.
    await this.#loading;
    await this.load();
  }

  async #submit(
    pool: VornDailyPoolConfig,
    transaction: VornDailyPoolTransaction,
    step: VornEarningStep,
    vornRaw = 0n,
  ): Promise<Hex> {
    const { networkClientId, provider } = await requireVornNetworkClient(this.context.config, true, this.assertCurrent);
    try {
      // The callback receives the hash before the transaction is confirmed, so the state can show
      // it during the wait.
      const txHash = await submitVornTransaction(
        transaction,
        TransactionType.contractInteraction,
        networkClientId,
        provider,
        describeStep(this.context.config, step, vornRaw),
        undefined,
        (hash) => this.set({ submittedHash: hash, submittedScope: getVornDailyPoolScope(pool) }),
      );
      this.set({ submittedHash: undefined, submittedScope: undefined });
      return txHash;
    } catch (error) {
      // While the outcome is open the transaction may still succeed, so its hash stays.
      if (!isVornOutcomeOpen(error)) this.set({ submittedHash: undefined, submittedScope: undefined });
      throw error;
    }
  }

  /** Returns the VORN that the contract holds for the wallet until it is withdrawn. */
  async #readRedeemed(pool: VornDailyPoolConfig): Promise<bigint> {
    const { provider } = await requireVornNetworkClient(this.context.config, true);
    // Takes the contract's own number, without the scoping by the back end's account, so that the
    // values before and after a redemption are comparable. A missing value counts as 0.
    return (await readVornDailyPoolSnapshot(provider, pool, this.context.wallet, 0n)).withdrawableVORN ?? 0n;
  }

  /** Checks that a step that pays the wallet has brought at least the agreed amount. */
  async #requireDelivered(pool: VornDailyPoolConfig, { action, vornRaw = 0n }: PoolStep, txHash: Hex): Promise<void> {
    // A redemption pays the wallet only in pools that cannot hold VORN for it. In the others
    // `redeem` checks the growth in the contract instead.
    const isPaidOut = action === 'withdraw' || (action === 'redeem' && !canTakeVornOut(pool));
    if (!isPaidOut) return;
    const { provider } = await requireVornNetworkClient(this.context.config);
    await requireVornDelivery({ ...this.context, provider, txHash, leastRaw: vornRaw });
  }

  #findPending({ contractAddress }: VornDailyPoolConfig): TransactionMeta | undefined {
    const { config, wallet } = this.context;
    // Takes the newest transaction that has not ended and goes from this wallet to the pool's
    // contract on the programme's chain, whichever step it is.
    return EngineHolder.context.TransactionController.state.transactions.findLast(
      ({ status, chainId, txParams }) =>
        !isFinalStatus(status) &&
        isSameHex(chainId, config.chainHex) &&
        areAddressesEqual(txParams.from, wallet) &&
        areAddressesEqual(txParams.to, contractAddress),
    );
  }

  /** Waits for the end of a step that an earlier run has sent, including its speed-ups, and shows it. */
  async #followPending(pool: VornDailyPoolConfig): Promise<void> {
    // A running step already waits for its own transaction, and one follower is enough. The flag
    // is set before the first `await`, so a second load cannot start another.
    if (this.state.action || this.#isFollowing) return;
    const pending = this.#findPending(pool);
    // If the step has ended while the wallet was locked, its hash is cleared, or it would block every further step.
    if (!pending?.hash) return this.set({ submittedHash: undefined, submittedScope: undefined });
    this.#isFollowing = true;
    this.set({ submittedHash: pending.hash, submittedScope: getVornDailyPoolScope(pool) });
    const isPaused = () => !isVornAppForeground();
    try {
      const { provider } = await requireVornNetworkClient(this.context.config);
      // Tracked by the transaction's id, because a speed-up changes the hash. The hash returned is
      // the one whose delivery is checked.
      const txHash = await waitForSuccessfulVornTransaction(pending.id, provider, pending.hash, { isPaused });
      // The quote was lost with the earlier run, so the agreed amount comes from the call data. If
      // that cannot be read, the step ends without a completed action or a delivery check.
      const completed = readStep(pending);
      if (completed) await this.#requireDelivered(pool, completed, txHash as Hex);
      this.set({ submittedHash: undefined, submittedScope: undefined, error: undefined, completed });
    } catch (error) {
      // An error may only mean that the wait failed. The hash is cleared only if the transaction
      // is gone or has a final status; otherwise it stays shown.
      const { transaction } = getTrackedTransaction(pending.id);
      const isOver = !transaction || isFinalStatus(transaction.status);
      this.set({ error: toPoolError(error), ...(isOver && { submittedHash: undefined, submittedScope: undefined }) });
    }
    // Reset before the load below, so that this load can follow a transaction that is still
    // pending.
    this.#isFollowing = false;
    await this.#loading;
    await this.load();
  }
}

export const canTakeVornOut = ({ version }: VornDailyPoolConfig) => supportsVornDailyPoolWalletWithdrawal(version);

/** Reads from a transaction to the pool which step it is, and how much VORN it moves. */
function readStep({ txParams: { data } }: TransactionMeta): VornDailyPoolState['completed'] {
  try {
    // Throws on missing data or on a function outside the ABI, which the `catch` turns into
    // undefined.
    const { functionName, args } = decodeFunctionData({ abi: VORN_DAILY_POOL_ABI, data: data as Hex });
    if (functionName === 'advanceWithdrawalCursor') return { action: 'advance' };
    if (functionName === 'withdrawToWallet') return { action: 'withdraw', vornRaw: args[0] };
    // The second argument is the agreed VORN, not the dollars: redeeming 10 dollars at a price of
    // 0.5 gives 20 VORN here. `snapshotOf` only reads, so it is no step.
    return functionName === 'snapshotOf' ? undefined : { action: 'redeem', vornRaw: args[1] };
  } catch {
    return undefined;
  }
}

/**
 * A failed transaction gets the pool's own error code. The result may be undefined, and the step
 * then ends with neither an error nor a completed action.
 */
const toPoolError = (error: unknown): Error | undefined =>
  error instanceof VornTransactionFailedError ? new VornDailyPoolError('TRANSACTION_FAILED') : toShownError(error);
