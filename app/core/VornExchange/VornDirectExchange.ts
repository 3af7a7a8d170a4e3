import { areAddressesEqual, providerErrors, toError } from '@nembra/primitives';
import { NoLongerDueError, type TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import {
  VornPurchaseStatus as Status,
  VORN_USDT_ASSET_ID,
  VornApiError,
  type VornWalletPurchase,
  type VornWalletSession,
} from '@nembra/vorn-protocol';
import type { Hex } from 'viem';
import { EngineHolder } from '~/core/Engine/holder';
import { requireVornNetworkClient } from '~/core/VornNetwork';
import type { VornWalletWatch } from '~/core/VornWallet';
import {
  findOwnVornPayment,
  isVornAppForeground,
  isVornRefusal,
  requireDue,
  requireReceiptProof,
  requireVornContracts,
  retrySync,
} from '~/core/VornWorkflows';
import {
  createVornWalletPurchase,
  readVornWalletPurchase,
  updateVornWalletPurchase,
  withRestoredVornSession,
} from '~/util/vorn';
import {
  buildVornBuyTransaction,
  buildVornExchangeApproval,
  readVornExchangeAllowance,
  readVornExchangeQuote,
  VornExchangeError,
  type VornExchangeTransaction,
} from '~/util/vorn/exchange';
import {
  findPendingVornTransaction,
  isFailedVornTransactionStatus,
  isVornPaymentUnsent,
  type PendingVornTransaction,
  preflightVornTokenTransfer,
  readVornBlock,
  requireVornDelivery,
  submitVornTokenTransfer,
  submitVornTransaction,
  VornPaymentError,
  type VornPreflight,
  VornShortfallError,
  VornTransactionFailedError,
  VornTransactionPendingError,
  type VornTransferInformation,
  VornWalletContextChangedError,
} from '~/util/vorn/transactions';
import { findTransaction } from './findTransaction';
import { readStoredPurchase, type StoredPurchase, writeStoredPurchase } from './storedPurchase';
import { tryPurchase } from './tryPurchase';
import type { VornExchangeContext, VornExchangeState } from './types';

/** The contract accepts a purchase for this long. The minimum guards against price changes meanwhile. */
const DEADLINE_SECONDS = 20 * 60;
const POLL_MS = 5_000;
type SentPurchase = { txHash: Hex; leastRaw: bigint };
const ENDED: readonly string[] = [Status.Complete, Status.Cancelled, Status.Expired, Status.Refunded];

/**
 * Buys VORN for USDT: at the exchange contract or, if there is none, with a transfer that the back end books. All
 * screens of a wallet share one instance, so that two of them pay only once.
 */
export class VornDirectExchange {
  #context: VornExchangeContext;
  readonly #wallet: VornWalletWatch;
  readonly #listeners = new Set<() => void>();
  #state: VornExchangeState = { isQuoting: false, isPending: false };
  #lastQuestion = 0;
  #isLoading = false;
  #poll: ReturnType<typeof setTimeout> | undefined;
  #untold: SentPurchase | undefined;

  constructor(context: VornExchangeContext, wallet: VornWalletWatch) {
    this.#context = context;
    this.#wallet = wallet;
  }

  get state(): VornExchangeState {
    return this.#state;
  }

  updateConfig(config: VornExchangeContext['config']): void {
    this.#context = { ...this.#context, config };
  }

  subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener);
    this.#updatePoll();
    return () => {
      this.#listeners.delete(listener);
      this.#updatePoll();
    };
  };

  /** Requests a quote for the amount; undefined clears it. Only the answer to the last request counts. */
  async quote(paymentAmount: bigint | undefined): Promise<void> {
    const question = ++this.#lastQuestion;
    const { config } = this.#context;
    this.#set({ quote: undefined, quoteError: undefined, isQuoting: Boolean(paymentAmount) });
    if (!paymentAmount || !config.exchangeAddress) return this.#set({ isQuoting: false });
    try {
      const { provider } = await requireVornNetworkClient(config, true);
      const quote = await readVornExchangeQuote({ config, paymentAmount, provider });
      if (question === this.#lastQuestion) this.#set({ quote, isQuoting: false });
    } catch (error) {
      if (question === this.#lastQuestion) this.#set({ quoteError: toError(error), isQuoting: false });
    }
  }

  /** Forgets how the last purchase has ended. An open one stays. */
  forgetOutcome = (): void => {
    const { action, purchase: shown } = this.state;
    const purchase = shown?.status === Status.Complete ? undefined : shown;
    if (!action) this.#set({ error: undefined, bought: undefined, purchase });
  };

  /** Buys on the terms of the shown quote, in one or two confirmations. */
  buy = (): Promise<void> =>
    this.#run('buy', async () => {
      const { config, wallet } = this.#context;
      const { quote } = this.state;
      // The configuration may have changed to another exchange, for which there is no quote yet.
      const isCurrent =
        quote && quote.expiresAt > Date.now() && areAddressesEqual(quote.exchange, config.exchangeAddress);
      if (!isCurrent) {
        throw new VornExchangeError('QUOTE_EXPIRED', 'The VORN exchange quote has expired');
      }
      await requireVornContracts(config);
      const { networkClientId, provider } = await requireVornNetworkClient(config, true, this.#assertCurrent);
      const pending = this.#findPending();
      if (pending) throw new VornTransactionPendingError(pending.hash);
      const amountRaw = BigInt(quote.paymentAmountRaw);
      const funds = await this.#preflight(config.exchangeAddress, amountRaw);

      const submit = ({ txParams, type }: VornExchangeTransaction, stage: 'approval' | 'buy') => {
        this.#assertCurrent();
        this.#set({ stage });
        const { usdtToken: contractAddress, usdtDecimals: decimals } = config;
        const money = { amount: quote.paymentAmountRaw, contractAddress, decimals, symbol: 'USDT' };
        const information = stage === 'buy' ? { ...money, ...this.#describePurchase(quote.minimumVornRaw) } : money;
        const options = { actionStage: `exchange-${stage}` } as const;
        const rest = [undefined, undefined, options] as const;
        return submitVornTransaction(txParams, type, networkClientId, provider, information, ...rest);
      };
      const minimumRaw = BigInt(quote.minimumVornRaw);
      const buildPurchase = async () => {
        // The contract compares the deadline with its blocks, not with the phone's clock.
        const deadline = (await readVornBlock(provider)).timeSeconds + DEADLINE_SECONDS;
        return buildVornBuyTransaction(config, wallet, amountRaw, minimumRaw, deadline);
      };
      this.#set({ allowedRaw: undefined });
      // The approval replaces what an earlier purchase has left, so that the exchange can never take more than this
      // payment.
      const readAllowance = () => readVornExchangeAllowance({ config, owner: wallet, provider });
      if ((await readAllowance()) !== amountRaw) {
        // An approval costs as much as a transfer, and the purchase as much as two. Without coins for both, the
        // approval would be useless.
        if (funds.nativeBalanceRaw < 3n * funds.estimatedGasRaw * funds.gasPriceRaw) {
          throw new VornPaymentError('INSUFFICIENT_GAS_BALANCE');
        }
        const approval = buildVornExchangeApproval(config, wallet, amountRaw);
        await tryPurchase(this.#context, [approval, await buildPurchase()], minimumRaw);
        await submit(approval, 'approval');
        await requireVornNetworkClient(config, true, this.#assertCurrent);
        // The user can change the limit on the confirmation.
        if ((await readAllowance()) < amountRaw) {
          throw new VornExchangeError('INSUFFICIENT_ALLOWANCE', 'The VORN exchange may not take the whole payment');
        }
      }
      const purchase = await buildPurchase();
      await tryPurchase(this.#context, [purchase], minimumRaw);
      const txHash = await submit(purchase, 'buy');
      this.#set({ quote: undefined });
      await this.#tellDelivery({ txHash, leastRaw: minimumRaw });
    });

  /** Reads how much VORN a purchase has brought. If no node answers, the next load tries again. */
  async #tellDelivery(sent: SentPurchase): Promise<void> {
    const { config, wallet } = this.#context;
    this.#untold = sent;
    const { provider } = await requireVornNetworkClient(config);
    try {
      const vornRaw = String(await requireVornDelivery({ config, wallet, provider, ...sent }));
      this.#set({ bought: { vornRaw, txHash: sent.txHash } });
      this.#untold = undefined;
    } catch (error) {
      if (error instanceof VornShortfallError) this.#untold = undefined;
      throw error;
    }
  }

  /**
   * Buys with a transfer of USDT. If the purchase gives less VORN than was shown, it is shown again before it is paid.
   */
  purchase = (paymentAmount: bigint, leastVornRaw: bigint): Promise<void> =>
    this.#run('buy', async () => {
      const { config } = this.#context;
      await requireVornContracts(config);
      const shown = this.state.purchase;
      if (shown && !ENDED.includes(shown.status)) return this.#pay(shown);
      // A purchase of an earlier run that could not be read since then may already be paid.
      if (await this.#takeUp()) return;
      await this.#preflight(config.usdtCollectionAddress, paymentAmount);
      const request = { requestId: crypto.randomUUID(), paymentAmount: String(paymentAmount) };
      await this.#store(request);
      const purchase = await this.#create(request);
      if (BigInt(purchase.vornAmount) >= leastVornRaw) await this.#pay(purchase);
    });

  /** Cancels the purchase, unless a payment for it may be on its way. */
  cancelPurchase = (): Promise<void> => {
    const { purchase } = this.state;
    if (!purchase || isOver(purchase)) {
      if (!this.state.action) this.#set({ purchase: undefined, error: undefined });
      return this.state.action ? Promise.resolve() : this.#store(undefined);
    }
    const { config, wallet } = this.#context;
    return this.#run('cancel', async () => {
      const stored = await this.#read();
      const find = () => findTransaction(purchase, stored, config, wallet);
      const transaction = find();
      const mayBePaying = (record: TransactionMeta | undefined) =>
        Boolean(record?.hash) || (record !== undefined && !wasNeverSigned(record));
      const isWaiting = transaction?.status === TransactionStatus.unapproved && !transaction.hash;
      if (purchase.paymentTxHash || stored?.hash || (stored?.transactionId && !transaction)) return;
      if (mayBePaying(transaction) && !isWaiting) return;
      if (isWaiting) {
        EngineHolder.context.ApprovalController.rejectRequest(transaction.id, providerErrors.userRejectedRequest());
        // The rejection takes effect before the payment is looked up again.
        await Promise.resolve();
        if (mayBePaying(find())) return;
      }
      const cancelled = await this.#cancelUnpaidPurchase(purchase);
      if (cancelled.paymentTxHash || !isCancelled(cancelled)) return;
      await this.#store(undefined);
      this.#set({ purchase: undefined });
    }).then(() => this.#set({ error: undefined }));
  };

  /** Resumes what an earlier run has left. Pays nothing. */
  async load(): Promise<void> {
    if (this.#isLoading || this.state.action || !this.#isCurrent()) return;
    this.#isLoading = true;
    try {
      const untold = this.#untold;
      if (untold) return await this.#run('buy', () => this.#tellDelivery(untold));
      if (!(await this.#read())) return await this.#lookForPurchase();
      await this.#run('buy', async () => {
        await this.#takeUp();
      });
    } finally {
      this.#isLoading = false;
      this.#updatePoll();
    }
  }

  /** Books the payment of an earlier purchase, if it was paid. Resolves with whether there is an open purchase. */
  async #takeUp(): Promise<boolean> {
    const stored = await this.#read();
    if (!stored) return false;
    const purchase = await this.#readBegun(stored);
    if (!purchase) return false;
    this.#set({ purchase, ...(stored.hash !== undefined && { isPending: true }) });
    const isPaid = !purchase.paymentTxHash && (stored.hash !== undefined || (await this.#findPayment(purchase)));
    if (isPaid) {
      await this.#settle(purchase);
      return true;
    }
    const isOver = ENDED.includes(purchase.status);
    // If the payment was never sent, its record may be gone. The purchase can then be paid or cancelled.
    const { transactionId: _unsent, ...unpaid } = stored;
    await this.#store(isOver ? undefined : { ...unpaid, purchaseId: purchase.id });
    return !isOver;
  }

  async #readBegun(stored: StoredPurchase): Promise<VornWalletPurchase | undefined> {
    const { purchaseId } = stored;
    if (!purchaseId) return this.#create(stored);
    try {
      return await this.#withSession((session) => readVornWalletPurchase(this.#context.config, session, purchaseId));
    } catch (error) {
      if (!(error instanceof VornApiError && error.status === 404)) throw error;
      if (!stored.hash) await this.#store(undefined);
      return undefined;
    }
  }

  /** Finds the wallet's own payment for the purchase, unless that has failed. */
  async #findPayment({ id, settlementAddress, paymentAmount, createdAt }: VornWalletPurchase) {
    const { config, wallet: sender } = this.#context;
    const { usdtToken: token, chainHex: chainId } = config;
    const terms = { token, sender, recipient: settlementAddress, amountRaw: BigInt(paymentAmount), chainId };
    const { provider } = await requireVornNetworkClient(config);
    return findOwnVornPayment(terms, { recordId: id, assetId: VORN_USDT_ASSET_ID, since: createdAt }, provider);
  }

  /** Purchases at the exchange are not booked, so the wallet's own transactions show whether one is pending. */
  async #lookForPurchase(): Promise<void> {
    this.#set({ isPending: this.#findPending() !== undefined });
    await this.#noteAllowance();
  }

  async #noteAllowance(): Promise<void> {
    const { config, wallet: owner } = this.#context;
    if (!config.exchangeAddress) return;
    try {
      const { provider } = await requireVornNetworkClient(config, true);
      this.#set({ allowedRaw: String(await readVornExchangeAllowance({ config, owner, provider })) });
    } catch {
      // The allowance is only shown, and the next purchase reads it again.
    }
  }

  #findPending(): PendingVornTransaction | undefined {
    const { config, wallet } = this.#context;
    const { transactions } = EngineHolder.context.TransactionController.state;
    // Only the newest transaction is found, and one for staking would hide the purchase.
    return findPendingVornTransaction(transactions, { ...config, stakingAddress: undefined }, wallet);
  }

  async #create(request: StoredPurchase): Promise<VornWalletPurchase> {
    const { config } = this.#context;
    const { requestId, paymentAmount } = request;
    const purchase = await retrySync(
      () => this.#withSession((session) => createVornWalletPurchase(config, session, paymentAmount, requestId)),
      this.#assertCurrent,
    ).catch(async (error) => {
      // The back end has refused to create this purchase. A stored request for it would block every other one.
      if (isVornRefusal(error)) await this.#store(undefined);
      throw error;
    });
    await this.#store({ ...request, purchaseId: purchase.id });
    this.#set({ purchase });
    return purchase;
  }

  async #pay(purchase: VornWalletPurchase): Promise<void> {
    const { config, wallet } = this.#context;
    const stored = await this.#requireStored(purchase);
    if (stored.hash || (await this.#findPayment(purchase))) return this.#settle(purchase);

    const { usdtToken: token, usdtDecimals: decimals, chainHex: chainId } = config;
    const { settlementAddress: recipient, paymentAmount: amount } = purchase;
    await this.#preflight(recipient, BigInt(amount));
    const { networkClientId, provider } = await requireVornNetworkClient(config, true, this.#assertCurrent);
    // The purchase may have expired, or another phone may have paid it. A payment would then buy nothing.
    const current = await this.#withSession((session) => readVornWalletPurchase(config, session, purchase.id));
    if (current.status !== Status.WaitingPayment || current.paymentTxHash) return this.#set({ purchase: current });

    const lookAgain = async () => {
      const now = await this.#withSession((session) => readVornWalletPurchase(config, session, purchase.id));
      const { expiresAt, paymentTxHash, settlementAddress, status, vornAmount } = now;
      const isSame = areAddressesEqual(settlementAddress, recipient) && vornAmount === purchase.vornAmount;
      if (!isSame) throw new NoLongerDueError('changed');
      this.#set({ purchase: now });
      requireDue({ isPaid: paymentTxHash !== undefined, isOpen: status === Status.WaitingPayment, expiresAt });
    };
    const transfer = { token, owner: wallet, recipient, amountRaw: BigInt(amount), chainId, provider };
    this.#set({ stage: 'payment' });
    let noted = stored;
    const note = (evidence: Partial<StoredPurchase>) => {
      noted = { ...noted, ...evidence };
      return this.#store(noted);
    };
    try {
      const { txHash, logIndex } = await submitVornTokenTransfer({
        ...transfer,
        networkClientId,
        transferInformation: {
          amount,
          contractAddress: token,
          decimals,
          symbol: 'USDT',
          ...this.#describePurchase(purchase.vornAmount),
          payment: { recordId: purchase.id, assetId: VORN_USDT_ASSET_ID, position: 1, count: 1 },
        },
        onTransactionAdded: ({ id }) => note({ transactionId: id }),
        onTransactionHash: (hash) => {
          this.#set({ isPending: true });
          return note({ hash });
        },
        options: { actionStage: 'exchange-buy', lookAgain },
      });
      await this.#attach(purchase, { txHash, logIndex });
    } catch (error) {
      // Nothing was sent. Without this, the purchase could never be cancelled.
      if (isVornPaymentUnsent(error)) await note({ transactionId: undefined, hash: undefined });
      throw error;
    }
  }

  #describePurchase = (vornRaw: string): Pick<VornTransferInformation, 'step' | 'received'> => ({
    step: 'buy',
    received: { amount: vornRaw, decimals: this.#context.config.vornDecimals, symbol: 'VORN' },
  });

  /** Throws, before the user is asked anything, unless the wallet can pay the amount and the fee. */
  async #preflight(recipient: Hex | undefined, amountRaw: bigint): Promise<VornPreflight> {
    const { config, wallet: owner } = this.#context;
    if (!recipient) throw new VornExchangeError('INVALID_REQUEST', 'The VORN configuration names nobody to pay');
    const { provider } = await requireVornNetworkClient(config, true);
    const { usdtToken: token, chainHex: chainId } = config;
    const funds = await preflightVornTokenTransfer({ token, owner, recipient, amountRaw, chainId, provider });
    this.#assertCurrent();
    return funds;
  }

  /** Books a payment that was sent earlier. */
  async #settle(purchase: VornWalletPurchase): Promise<void> {
    const { config, wallet } = this.#context;
    const stored = await this.#requireStored(purchase);
    const { provider } = await requireVornNetworkClient(config);
    const own = await this.#findPayment(purchase);
    const evidence = { txHash: stored.hash ?? own?.hash, transactionId: own?.id };
    const { settlementAddress, paymentAmount } = purchase;
    const terms = [config.usdtToken, wallet, settlementAddress, BigInt(paymentAmount)] as const;
    try {
      const proof = await requireReceiptProof(provider, config.chainHex, evidence, ...terms);
      if (proof) await this.#attach(purchase, proof);
    } catch (error) {
      const isFailed = error instanceof VornTransactionFailedError;
      const { transactionId: _id, hash: _hash, ...unpaid } = stored;
      await this.#store(isFailed ? unpaid : { ...unpaid, transactionId: own?.id, hash: evidence.txHash });
      throw error;
    }
  }

  async #attach(purchase: VornWalletPurchase, proof: { txHash: string; logIndex: number }): Promise<void> {
    const { config } = this.#context;
    const updated = await retrySync(
      () => this.#withSession((session) => updateVornWalletPurchase(config, session, purchase, proof)),
      this.#assertCurrent,
    );
    this.#set({ purchase: updated });
    if (ENDED.includes(updated.status)) await this.#store(undefined);
  }

  /** If the answer was lost, the cancellation may still have worked. */
  async #cancelUnpaidPurchase(purchase: VornWalletPurchase): Promise<VornWalletPurchase> {
    if (ENDED.includes(purchase.status)) return purchase;
    const { config } = this.#context;
    try {
      return await this.#withSession((session) => updateVornWalletPurchase(config, session, purchase, 'cancel'));
    } catch (error) {
      const current = await this.#withSession((session) => readVornWalletPurchase(config, session, purchase.id));
      if (current.paymentTxHash || !isCancelled(current)) throw error;
      return current;
    }
  }

  async #run(action: 'buy' | 'cancel', work: () => Promise<void>): Promise<void> {
    if (this.state.action) return;
    this.#set({ action, error: undefined, bought: undefined });
    try {
      this.#assertCurrent();
      await work();
      this.#set({ action: undefined, stage: undefined, isPending: false });
    } catch (error) {
      // For these errors the outcome is open, and the next load looks for it.
      const isOpen =
        error instanceof VornTransactionPendingError ||
        error instanceof VornWalletContextChangedError ||
        (error instanceof VornPaymentError && error.code === 'MISSING_TRANSACTION_HASH');
      // While a payment is only waiting to be booked, the error must not say that nothing was taken.
      const isPending = isOpen || (!isVornRefusal(error) && (await this.#read())?.hash !== undefined);
      if (action === 'buy') await this.#noteAllowance();
      this.#set({ action: undefined, stage: undefined, isPending, error: isPending ? undefined : toError(error) });
    }
  }

  async #withSession<Answer>(call: (session: VornWalletSession) => Promise<Answer>): Promise<Answer> {
    this.#assertCurrent();
    const { config, wallet } = this.#context;
    const answer = await withRestoredVornSession(wallet, config.chainId, call);
    this.#assertCurrent();
    return answer;
  }

  get #owner(): string {
    const { config, wallet } = this.#context;
    return `${config.chainId} ${wallet.toLowerCase()}`;
  }

  #read = () => readStoredPurchase(this.#owner);

  async #requireStored({ id, requestId, paymentAmount }: VornWalletPurchase): Promise<StoredPurchase> {
    const stored = await this.#read();
    return stored?.purchaseId === id ? stored : { requestId, paymentAmount, purchaseId: id };
  }

  /** Also works while the wallet is locked, but not after it was erased. */
  async #store(purchase: StoredPurchase | undefined): Promise<void> {
    if (!this.#wallet.isThere()) throw new VornWalletContextChangedError();
    await writeStoredPurchase(this.#owner, purchase);
  }

  #isCurrent = () => this.#wallet.isThere() && this.#wallet.isSelected();

  #assertCurrent = () => {
    if (!this.#isCurrent()) throw new VornWalletContextChangedError();
  };

  #set(change: Partial<VornExchangeState>): void {
    this.#state = { ...this.#state, ...change };
    for (const listener of this.#listeners) listener();
    this.#updatePoll();
  }

  /** Polls while a screen shows a payment that is not booked yet. */
  #updatePoll(): void {
    const { purchase, action, isPending } = this.state;
    const isWaiting = isPending || purchase?.status === Status.Confirming;
    const isDue = this.#listeners.size > 0 && isWaiting && !action && !this.#isLoading;
    if (isDue && this.#poll) return;
    clearTimeout(this.#poll);
    this.#poll = isDue ? setTimeout(() => this.#look(), POLL_MS) : undefined;
  }

  async #look(): Promise<void> {
    if (isVornAppForeground()) await this.load();
    this.#poll = undefined;
    this.#updatePoll();
  }
}

/** A transaction that has ended without a signature can never arrive. */
const wasNeverSigned = ({ status, hash }: TransactionMeta) => isFailedVornTransactionStatus(status) && !hash;
/** Whether nothing can be paying the purchase any more. The back end already knows a payment that came too late. */
const isOver = ({ status, paymentTxHash }: VornWalletPurchase) =>
  status === Status.Complete || (ENDED.includes(status) && paymentTxHash !== undefined);
const isCancelled = ({ status }: VornWalletPurchase) => status === Status.Cancelled || status === Status.Expired;
