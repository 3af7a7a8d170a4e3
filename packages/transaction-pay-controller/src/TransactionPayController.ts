/*
 * Keeps one record per payable transaction with its required tokens, payment token, source amounts
 * and quotes. Events of the transaction and asset controllers, as well as the public update
 * methods, create or change records through `#updateTransactionData`, which recomputes the amounts
 * and starts quoting when the payment differs. A timer refreshes quotes as long as records exist.
 * `executePayment` hands the stored quotes to the payment code, and a transaction that ends or
 * disappears loses its record and its running quote requests. Since records do not survive a
 * restart, `resumePayment` works from the transaction.
 */
import { BaseController } from '@nembra/controller-host';
import { type Hex, isEqualJson, toErrorMessage } from '@nembra/primitives';
import {
  isFinalStatus,
  type TransactionControllerState,
  type TransactionMeta,
  TransactionStatus,
} from '@nembra/transaction-controller';
import type { Draft } from 'immer';
import {
  isTransactionPayStrategy,
  PAY_TOKEN_REQUIRED_TRANSACTION_TYPES,
  POST_QUOTE_TRANSACTION_TYPES,
  QUOTE_REQUIRED_TRANSACTION_TYPES,
} from './constants';
import { getStrategyOrder } from './flags';
import { reviseFailures } from './payments/reviseFailures';
import { executePayment, resumePayment } from './payments/runPayment';
import { InFlight } from './quotes/InFlight';
import { refreshQuotes } from './quotes/refreshQuotes';
import { updateQuotes } from './quotes/updateQuotes';
import { isNoOpQuote } from './quotes/values';
import { findPayToken, getRequiredTokens, getStableRate } from './tokens/getRequiredTokens';
import { getSourceAmounts } from './tokens/getSourceAmounts';
import type {
  PaymentOverrideData,
  PaymentOverrideRequest,
  PayServices,
  PayStrategyResult,
  PolymarketCallbacks,
  TransactionPayControllerMessenger,
  TransactionPayControllerMethods,
  TransactionPayControllerOptions,
  TransactionPayControllerState,
  TransactionPayData,
  TransactionPayLeftCheckout,
  TransactionPayPaymentToken,
  UpdateFiatPaymentRequest,
  UpdatePaymentTokenRequest,
  UpdateTransactionConfigRequest,
} from './types';
import { hasSameAmounts, isSamePayment, isSameToken } from './utils/isSamePayment';
import { projectLogger } from './utils/log';
import { computeTokenAmounts, getTokenBalance, getTokenFiatRate, getTokenInfo } from './utils/tokens';
import { getTransaction, hasPayType } from './utils/transactions';

/** `transactionData` is not persisted: it holds signed delegations, and is worthless after a restart. */
const metadata = {
  transactionData: { persist: false, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true },
  leftCheckouts: { persist: true, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: false },
};

/**
 * The pause runs from the end of one refresh to the start of the next, so slow refreshes do not
 * overlap.
 */
const REFRESH_PAUSE_MS = 5_000;

/**
 * The order matters: `#getStrategiesWithFallback` takes the first type in this list that the
 * transaction has. The list also decides which transactions get a record without naming required
 * assets.
 */
const PAYABLE_TYPES = [
  ...QUOTE_REQUIRED_TRANSACTION_TYPES,
  ...PAY_TOKEN_REQUIRED_TRANSACTION_TYPES,
  ...POST_QUOTE_TRANSACTION_TYPES,
];

export const getDefaultTransactionPayControllerState = (): TransactionPayControllerState => ({
  transactionData: {},
  leftCheckouts: [],
});

/**
 * Lets the user pay for a transaction with another token, from another chain or with money: keeps the payment's
 * settings, fetches its quotes and executes them when the transaction is published.
 */
export class TransactionPayController extends BaseController<
  'TransactionPayController',
  TransactionPayControllerState,
  TransactionPayControllerMessenger
> {
  readonly #options: TransactionPayControllerOptions;
  /**
   * Shared by updates and refreshes of quotes, so that the end of a transaction can abort either
   * kind by its id.
   */
  readonly #inFlight = new InFlight();
  /**
   * Its signal goes to the payments and to `reviseFailures`, and it also keeps the refresh timer
   * from starting again after `destroy`.
   */
  readonly #end = new AbortController();
  /**
   * Stays set while a refresh is running, not only while the timer waits; `#refreshLater` relies
   * on this to keep a single chain of refreshes.
   */
  #refreshTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(options: TransactionPayControllerOptions) {
    const { messenger, state } = options;
    const name = 'TransactionPayController';
    // Persisted state replaces the defaults key by key, so a state without `leftCheckouts` still
    // gets an empty list.
    super({ name, metadata, messenger, state: { ...getDefaultTransactionPayControllerState(), ...state } });
    this.#options = options;
    messenger.registerMethodActionHandlers(this, [
      'executePayment',
      'getDelegationTransaction',
      'getPaymentOverrideData',
      'getServices',
      'polymarketGetDepositWalletAddress',
      'polymarketOwnsDepositWallet',
      'polymarketSubmitDepositWalletBatch',
      'resumePayment',
      'updateFiatPayment',
      'updateLeftCheckouts',
      'updatePaymentToken',
      'updateTransactionConfig',
    ]);
    this.#subscribeTransactionChanges();
    this.#subscribeAssetChanges();
  }

  /**
   * Clearing the timer cannot stop a refresh that has already begun. When that one finishes it
   * calls `#refreshLater`, which sees the aborted signal and sets no new timer.
   */
  override destroy(): void {
    clearTimeout(this.#refreshTimer);
    this.#inFlight.abortAll();
    this.#end.abort();
    super.destroy();
  }

  updatePaymentToken({
    transactionId,
    tokenAddress: address,
    chainId,
    tokenInfo,
    paymentOverride,
  }: UpdatePaymentTokenRequest): void {
    const transaction = this.#getTransactionOrThrow(transactionId);
    const { accountOverride } = this.state.transactionData[transactionId] ?? {};
    // A payment override works only for the transaction's sender.
    const payer = { accountOverride: paymentOverride ? undefined : accountOverride, paymentOverride };
    // The token is described before the record is touched, so an unknown token throws and leaves
    // the old choice in place.
    const paymentToken = this.#describeToken(transaction, payer, { address, chainId, tokenInfo });
    this.#updateTransactionData(transactionId, (data) => {
      // `payer` names both fields even when they are undefined. Choosing a token without an
      // override therefore clears an earlier override, and choosing one with an override clears
      // the other account.
      Object.assign(data, payer, { paymentToken });
    });
  }

  updateTransactionConfig({ transactionId, ...config }: UpdateTransactionConfigRequest): void {
    const transaction = this.#getTransactionOrThrow(transactionId);
    this.#updateTransactionData(transactionId, (data) => {
      // The old values must be read before `Object.assign` overwrites them, or the payer would
      // seem unchanged. Keys absent from `config` keep their values.
      const { accountOverride, paymentOverride, paymentToken } = data;
      Object.assign(data, config);
      const isSamePayer = data.accountOverride === accountOverride && data.paymentOverride === paymentOverride;
      if (!paymentToken || isSamePayer) return;
      // The new account has a balance of its own.
      data.paymentToken = this.#describeToken(transaction, data, { ...paymentToken, tokenInfo: paymentToken });
    });
  }

  updateFiatPayment({ transactionId, callback }: UpdateFiatPaymentRequest): void {
    this.#getTransactionOrThrow(transactionId);
    projectLogger('Updated fiat payment', { transactionId });
    this.#updateTransactionData(transactionId, (data) => {
      // The callback may edit `fiatPayment` in place, because `#updateTransactionData` passes on a
      // copy of that object and not the one in the state.
      callback(data.fiatPayment);
    });
  }

  updateLeftCheckouts(
    change: (checkouts: readonly TransactionPayLeftCheckout[]) => TransactionPayLeftCheckout[],
  ): void {
    // `change` gets the list from the state and has to return a new one. It runs before `update`,
    // so if it throws, nothing is written.
    const leftCheckouts = change(this.state.leftCheckouts);
    this.update((state) => {
      state.leftCheckouts = leftCheckouts;
    });
  }

  getDelegationTransaction(
    ...request: Parameters<TransactionPayControllerMethods['getDelegationTransaction']>
  ): ReturnType<TransactionPayControllerMethods['getDelegationTransaction']> {
    return this.#options.getDelegationTransaction(...request);
  }

  async getPaymentOverrideData(request: PaymentOverrideRequest): Promise<PaymentOverrideData> {
    // A missing callback and an empty answer both mean that the override adds no calls.
    return (await this.#options.getPaymentOverrideData?.(request)) ?? { calls: [] };
  }

  getServices(): PayServices {
    return this.#options.services;
  }

  polymarketGetDepositWalletAddress(
    ...request: Parameters<PolymarketCallbacks['getDepositWalletAddress']>
  ): ReturnType<PolymarketCallbacks['getDepositWalletAddress']> {
    return this.#getPolymarket().getDepositWalletAddress(...request);
  }

  /**
   * Being async, this turns the error for missing callbacks into a rejected promise.
   */
  async polymarketOwnsDepositWallet(
    ...request: Parameters<PolymarketCallbacks['ownsDepositWallet']>
  ): ReturnType<PolymarketCallbacks['ownsDepositWallet']> {
    return this.#getPolymarket().ownsDepositWallet(...request);
  }

  polymarketSubmitDepositWalletBatch(
    ...request: Parameters<PolymarketCallbacks['submitDepositWalletBatch']>
  ): ReturnType<PolymarketCallbacks['submitDepositWalletBatch']> {
    return this.#getPolymarket().submitDepositWalletBatch(...request);
  }

  async executePayment({
    transaction,
    isSmartTransaction,
  }: {
    transaction: TransactionMeta;
    isSmartTransaction: boolean;
  }): Promise<PayStrategyResult | undefined> {
    const { quotes = [] } = this.state.transactionData[transaction.id] ?? {};
    // `every` also holds for an empty list, so a transaction without quotes gives undefined just
    // like one whose quotes are all no-ops, and no payment is run.
    if (quotes.every(isNoOpQuote)) return undefined;
    const { messenger } = this;
    return executePayment({ isSmartTransaction, messenger, quotes, signal: this.#end.signal, transaction });
  }

  /**
   * Takes no quotes from the state, since `transactionData` is gone after a restart.
   */
  resumePayment({ transaction }: { transaction: TransactionMeta }): Promise<PayStrategyResult> {
    return resumePayment({ messenger: this.messenger, signal: this.#end.signal, transaction });
  }

  /** Corrects failed payments that their provider has paid or refunded since. Call it while the wallet is unlocked. */
  reviseFailures(): Promise<void> {
    return reviseFailures({ messenger: this.messenger, signal: this.#end.signal });
  }

  /** The only place that changes a record. A change of the amounts or tokens fetches new quotes. */
  readonly #updateTransactionData = (transactionId: string, change: (data: TransactionPayData) => void): void => {
    const old = this.state.transactionData[transactionId];
    const transaction = getTransaction(transactionId, this.messenger);
    // An existing record may still be changed after its transaction has gone, but a new one is
    // created only for a transaction that can be found.
    if (!old && !transaction) return;
    // `change` works on this copy, so an error in it leaves the state as it was. Only the record
    // and `fiatPayment` are copied; other nested values have to be replaced, not edited.
    const data = old ? { ...old, fiatPayment: { ...old.fiatPayment } } : createTransactionPayData();
    change(data);
    // If "Max" was set for one token and the user picks another, the flag is dropped before the
    // amounts are computed. Post-quote payments keep it.
    if (old?.isMaxAmount && !data.isPostQuote && hasOtherBalance(old, data)) data.isMaxAmount = false;
    // Two separate questions: whether the source amounts must be computed again, and whether the
    // quotes still fit the payment. Both compare with the old record, before the derived fields
    // below are written.
    const hasNewAmounts = !old || !hasSameAmounts(old, data);
    const isStale = !old || !isSamePayment(old, data);
    if (hasNewAmounts && transaction) {
      const { resolveSourceAmount } = this.#options;
      const { paymentOverride, paymentToken } = data;
      // Its balance may have grown since it was chosen, and "Max" would then seem to be more than it has.
      if (paymentOverride && paymentToken) {
        data.paymentToken = this.#describeToken(transaction, data, { ...paymentToken, tokenInfo: paymentToken });
      }
      const amounts = getSourceAmounts(data, { messenger: this.messenger, resolveSourceAmount, transaction });
      // Undefined means that no amounts could be computed. The list is then stored empty and
      // `isUnpriced` remembers why, so that `#subscribeAssetChanges` can try again once a price is
      // there.
      data.sourceAmounts = amounts ?? [];
      data.isUnpriced = amounts === undefined;
    }
    // Remove quotes for another amount, or the user could approve them.
    if (isStale) delete data.quotes;
    this.update((state) => {
      state.transactionData[transactionId] = data as Draft<TransactionPayData>;
      return undefined;
    });
    this.#refreshLater();
    if (!isStale) return;
    // Quoting is not awaited: callers see the changed record at once, without the old quotes.
    // `updateQuotes` receives this same function for writing to the record, and a failure is only
    // logged.
    this.#updateQuotes(transactionId, data).catch((error) =>
      projectLogger('Failed to update quotes', { transactionId, error: toErrorMessage(error) }),
    );
  };

  #updateQuotes(transactionId: string, transactionData: TransactionPayData): Promise<boolean> {
    return updateQuotes({ ...this.#getQuoteContext(), transactionData, transactionId });
  }

  /**
   * Updates and refreshes get the same context, and with it the same `InFlight`.
   */
  #getQuoteContext() {
    return {
      getStrategies: this.#getStrategiesWithFallback,
      inFlight: this.#inFlight,
      messenger: this.messenger,
      updateTransactionData: this.#updateTransactionData,
    };
  }

  readonly #getStrategiesWithFallback = (transaction: TransactionMeta): string[] => {
    const { getStrategiesForTransaction, getStrategyForTransaction } = this.#options;
    // The single-strategy callback is asked only if the list callback is missing or returns
    // nothing; an empty list counts as an answer. Undefined and unknown names are filtered out,
    // and if none remain, the feature flags decide.
    const named = getStrategiesForTransaction?.(transaction) ?? [getStrategyForTransaction?.(transaction)];
    const strategies = named.filter(isTransactionPayStrategy);
    if (strategies.length > 0) return strategies;
    // The record may not exist yet, in which case the order is chosen without a token or payment
    // method.
    const { fiatPayment, paymentToken } = this.state.transactionData[transaction.id] ?? createTransactionPayData();
    return getStrategyOrder(
      this.messenger,
      paymentToken?.chainId,
      paymentToken?.address,
      PAYABLE_TYPES.find((type) => hasPayType(transaction, [type])) ?? transaction.type,
      fiatPayment.selectedPaymentMethodId,
    );
  };

  /** The timer runs only while there are payments to quote. */
  #refreshLater(): void {
    // Safe to call after any change: it does nothing while a timer or refresh is pending, after
    // `destroy`, or when there are no records.
    if (this.#refreshTimer || this.#end.signal.aborted || Object.keys(this.state.transactionData).length === 0) return;
    this.#refreshTimer = setTimeout(async () => {
      // The error is caught here so that one failed refresh does not end the chain.
      await refreshQuotes(this.#getQuoteContext()).catch((error) => projectLogger('Failed to refresh quotes', error));
      // Must be cleared before the next call, whose first check would otherwise return and stop
      // the refreshes for good.
      this.#refreshTimer = undefined;
      this.#refreshLater();
    }, REFRESH_PAUSE_MS);
  }

  #subscribeTransactionChanges(): void {
    // Without a previous list, every transaction counts as new.
    const onChange = (transactions: readonly TransactionMeta[], previous: readonly TransactionMeta[] = []) => {
      const before = new Map(previous.map((transaction) => [transaction.id, transaction]));
      const now = new Set(transactions.map(({ id }) => id));
      const isAnEnd = (transaction: TransactionMeta) => {
        const old = before.get(transaction.id);
        // Only the step from an open to a final status is an end. A transaction first seen in a
        // final status had no open record here to clean up.
        return old && !isFinalStatus(old.status) && isFinalStatus(transaction.status);
      };
      const isRemoved = ({ id }: TransactionMeta) => !now.has(id);
      // Ends are handled before changes, and removed transactions are taken from the previous
      // list, as the new one no longer has them.
      for (const ended of [...transactions.filter(isAnEnd), ...previous.filter(isRemoved)]) {
        this.#onTransactionFinalized(ended);
      }
      const isNew = ({ id }: TransactionMeta) => !before.has(id);
      const isChanged = (transaction: TransactionMeta) => {
        const old = before.get(transaction.id);
        // The identity check comes first because it is cheap and rules out untouched transactions
        // before the deep comparison. A mere change of status passes as the same.
        return old !== undefined && old !== transaction && !needsTheSame(old, transaction);
      };
      for (const changed of [...transactions.filter(isNew), ...transactions.filter(isChanged)]) {
        this.#onTransactionChange(changed);
      }
    };
    const selectTransactions = ({ transactions }: TransactionControllerState) => transactions;
    this.messenger.subscribe('TransactionController:stateChange', onChange, selectTransactions);
  }

  /** Prices and token data may load after the transaction was added. */
  #subscribeAssetChanges(): void {
    const onAssetsChange = (source: string) => (_state: unknown, patches: unknown) => {
      for (const [transactionId, data] of Object.entries(this.state.transactionData)) {
        // A record waits if its required tokens are unknown, or if it is unpriced and its payment
        // token has a price by now. Other records are left alone, so that each price update does
        // not recompute them.
        const isWaiting = data.tokens.length === 0 || (data.isUnpriced && this.#hasPrice(data.paymentToken));
        const transaction = isWaiting ? getTransaction(transactionId, this.messenger) : undefined;
        if (!transaction || isFinalStatus(transaction.status)) continue;
        projectLogger('Asset data changed', { transactionId, source, patches });
        this.#onTransactionChange(transaction);
      }
    };
    this.messenger.subscribe('AssetsController:stateChange', onAssetsChange('AssetsController'));
    this.messenger.subscribe('TokensController:stateChange', onAssetsChange('TokensController'));
    this.messenger.subscribe('TokenRatesController:stateChange', onAssetsChange('TokenRatesController'));
    this.messenger.subscribe('CurrencyRateController:stateChange', onAssetsChange('CurrencyRateController'));
  }

  /**
   * Asks the same two sources as `#describeToken`, but without its zero rate, so a token that
   * neither source knows still counts as unpriced.
   */
  #hasPrice(token: TransactionPayPaymentToken | undefined): boolean {
    if (!token) return false;
    const { address, chainId } = token;
    return Boolean(
      getTokenFiatRate(this.messenger, address, chainId) ?? getStableRate(this.messenger, address, chainId),
    );
  }

  #onTransactionChange(transaction: TransactionMeta): void {
    const { id, paysFor, requiredAssets, status } = transaction;
    // A transaction that pays for another one needs no payment of its own.
    if (status !== TransactionStatus.unapproved || paysFor) return;
    const known = this.state.transactionData[id];
    // Required assets or a payable type are needed only to open a record. A known transaction is
    // always computed again, even if it has lost both.
    if (!known && !requiredAssets?.length && !hasPayType(transaction, PAYABLE_TYPES)) return;
    const { getAmountData } = this.#options;
    const tokens = getRequiredTokens(transaction, { getAmountData, messenger: this.messenger });
    // Asset events can arrive often while token data load; as long as there is still nothing to
    // show, this spares a write to the state.
    if (known && known.tokens.length === 0 && tokens.length === 0) return;
    this.#updateTransactionData(id, (data) => {
      data.tokens = tokens;
    });
  }

  /** Deletes the record; what is needed later is kept on the transaction. */
  #onTransactionFinalized({ id }: TransactionMeta): void {
    // Aborting comes first: a late result would go to `#updateTransactionData`, which can create
    // the record anew while the transaction still exists.
    this.#inFlight.abort(id);
    if (!this.state.transactionData[id]) return;
    this.update((state) => {
      delete state.transactionData[id];
      return undefined;
    });
  }

  #describeToken(
    transaction: TransactionMeta,
    { accountOverride, paymentOverride }: Pick<TransactionPayData, 'accountOverride' | 'paymentOverride'>,
    { address, chainId, tokenInfo }: { address: Hex; chainId: Hex; tokenInfo?: { symbol: string; decimals: number } },
  ): TransactionPayPaymentToken {
    const { messenger } = this;
    // The wallet's own data win over what the caller passed in; the list of payment tokens is the
    // last resort.
    const info = getTokenInfo(messenger, address, chainId) ?? tokenInfo ?? findPayToken(messenger, address, chainId);
    if (!info) throw new Error('Payment token not found');
    // Without a rate the fiat amounts are computed with zero, so the token can be chosen before
    // its price has loaded.
    const rate = getTokenFiatRate(messenger, address, chainId) ??
      getStableRate(messenger, address, chainId) ?? { fiatRate: '0', usdRate: '0' };
    // With an override the money is not in an account of the user's choosing, so the balance is
    // the amount that "Max" would resolve to, or zero if there is none. Otherwise it is read for
    // the chosen account, or else for the sender.
    const balance = paymentOverride
      ? (this.#options.resolveSourceAmount?.({ isMaxAmount: true, paymentOverride })?.sourceAmountRaw ?? '0')
      : getTokenBalance(messenger, accountOverride ?? transaction.txParams.from, chainId, address);
    const { fiat, human, raw, usd } = computeTokenAmounts(balance, info.decimals, rate);
    return {
      address,
      chainId,
      symbol: info.symbol,
      decimals: info.decimals,
      balanceFiat: fiat,
      balanceHuman: human,
      balanceRaw: raw,
      balanceUsd: usd,
    };
  }

  #getTransactionOrThrow(transactionId: string): TransactionMeta {
    const transaction = getTransaction(transactionId, this.messenger);
    if (!transaction) throw new Error('Transaction not found');
    return transaction;
  }

  #getPolymarket(): PolymarketCallbacks {
    const { polymarket } = this.#options;
    if (!polymarket) throw new Error('There are no deposit wallets');
    return polymarket;
  }
}

/**
 * Builds new objects on each call, so records do not share a `fiatPayment` or `tokens`.
 */
const createTransactionPayData = (): TransactionPayData => ({ fiatPayment: {}, isLoading: false, tokens: [] });

/** "Max" chosen for one balance must not carry over to another one, which may be worth far more. */
const hasOtherBalance = (old: TransactionPayData, data: TransactionPayData) =>
  old.paymentToken !== undefined &&
  (!isSameToken(old.paymentToken, data.paymentToken) ||
    old.accountOverride !== data.accountOverride ||
    old.paymentOverride !== data.paymentOverride);

/**
 * Compares the call and the required assets, the parts from which a new computation of the tokens
 * is triggered. Gas, nonce and status may differ without any effect, while an address in another
 * letter case counts as a change.
 */
function needsTheSame(left: TransactionMeta, right: TransactionMeta): boolean {
  const { data, to } = right.txParams;
  const isSameCall = left.txParams.data === data && left.txParams.to === to;
  return isSameCall && isEqualJson(left.requiredAssets, right.requiredAssets);
}
