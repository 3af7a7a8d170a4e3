import { correctedNow, Mutex, wait } from '@nembra/controller-host';
import type { Hex } from '@nembra/primitives';
import { OrderType, SignatureType } from '../constants';
import { PREDICT_ERROR_CODES } from '../errors';
import type { PredictFeeCollection } from '../schemas';
import { type OrderPreview, type PredictAccountState, Side } from '../types/account';
import type {
  PlacedOrder,
  PlaceOrderParams,
  PredictOrderProvider,
  PreviewMaxBuyOrderParams,
  PreviewOrderParams,
} from '../types/provider';
import type { PredictSigner } from '../types/signer';
import {
  compileRequirementTransactions,
  getActiveV2AllowanceRequirements,
  inspectMissingRequirements,
  planDepositWalletPreflight,
} from './allowances';
import { getOrderBook } from './books';
import {
  encodeErc20Transfer,
  encodeErc1155Transfer,
  getOutcomeTokenBalance,
  getRawBalance,
  isSmartContractAddress,
} from './chain';
import { type ApiKeyCreds, createApiKey, getL2Headers } from './clobAuth';
import { MATIC_CONTRACTS_V2 } from './contracts';
import {
  type DepositWalletBatch,
  deployDepositWallet,
  runDepositWalletBatch,
  syncDepositWalletCollateralBalanceAllowance,
  waitForDepositWalletDeployed,
  withWalletTurn,
} from './depositWallet';
import {
  buildClobOrder,
  buildProtocolUnsignedOrder,
  type ClobOrder,
  getPreviewFeeRateBpsForProtocol,
  getProtocolOrderHash,
  signProtocolOrder,
  submitProtocolClobOrder,
} from './order';
import { PolymarketAccounts } from './PolymarketAccounts';
import { getPolymarketPlatform, log, reportFailure } from './platform';
import { previewMaxBuyOrder, previewOrder } from './previews';
import type { PolymarketProtocol } from './protocol';
import { buildWrapCalls, type WalletCall } from './ramps';
import { toBaseUnits } from './rounding';
import {
  createPermit2FeeAuthorization,
  getNonce,
  getSafeTransactionCallData,
  joinSafeTransactions,
  OperationType,
  type Permit2FeeAuthorization,
  type SafeTransaction,
} from './safe';
import { canStillComeIn, isRetryOf, type UnsettledOrder } from './unsettledOrders';
import { followOrder, lookUpOrder, type OrderOutcome, readSubmittedOrder, toCredibleFill } from './venueOrders';

const RATE_LIMIT_MS = 10_000;
const SUBMIT_ATTEMPTS = 5;
const RESUBMIT_DELAY_MS = 2000;
/** One a second, while an order that was sent without an answer can still come in. */
const LATE_ORDER_POLLS = 10;
/** One a second: longer than an order can be late. */
const MOST_LOOKS = 90;
const EAGER_LOOKS = 60;
const FOLLOW_INTERVAL_MS = 2000;
const LATER_INTERVAL_MS = 60_000;

/** A signed order with all that goes out beside it. It is the same however often it is sent. */
type SignedOrder = {
  orderId: Hex;
  preview: OrderPreview;
  clobOrder: ClobOrder;
  feeAuthorization?: Permit2FeeAuthorization;
  executor?: Hex;
  /** A call of an older wallet, which can run once. */
  allowances?: { to: Hex; data: Hex; nonce: bigint };
  position: Awaited<ReturnType<PolymarketAccounts['findPositionOfOrder']>>;
};

export const toSafeTransaction = ({ to, data }: WalletCall): SafeTransaction => ({
  to,
  data,
  value: '0',
  operation: OperationType.Call,
});

/** Previews orders and places them, one at a time for each account. */
export abstract class PolymarketOrders extends PolymarketAccounts implements PredictOrderProvider {
  readonly #credentials = new Map<string, Promise<ApiKeyCreds>>();
  readonly #turns = new Map<string, Mutex>();
  readonly #rateLimits = new Map<string, number>();
  /** Of each owner the order that is on its way. After a restart only its record is left. */
  readonly #signedOrders = new Map<string, SignedOrder>();
  /** Owners whose order is asked about, until somebody knows its end. */
  readonly #following = new Set<string>();

  async previewOrder({ signer, ...params }: PreviewOrderParams & { signer: PredictSigner }): Promise<OrderPreview> {
    const feeCollection = await this.#getCollectableFees(signer.address);
    const { clobBaseUrl } = this.protocol.transport;
    const preview = await previewOrder({ ...params, feeCollection, isV2: true, clobBaseUrl });
    return this.#decorateOrderPreview(preview, signer);
  }

  async previewMaxBuyOrder({
    signer,
    ...params
  }: PreviewMaxBuyOrderParams & { signer: PredictSigner }): Promise<OrderPreview | null> {
    const feeCollection = await this.#getCollectableFees(signer.address);
    const { clobBaseUrl } = this.protocol.transport;
    const preview = await previewMaxBuyOrder({ ...params, feeCollection, isV2: true, clobBaseUrl });
    return preview && this.#decorateOrderPreview(preview, signer);
  }

  /** A fee that nobody can draw is not named. While it is not known who pays, it is. */
  async #getCollectableFees(ownerAddress: Hex): Promise<PredictFeeCollection | undefined> {
    const { feeCollection } = this.getFeatureFlags();
    if (!feeCollection?.enabled || !feeCollection.permit2Enabled || feeCollection.executors.length === 0) {
      return undefined;
    }
    const wallet = await this.getKnownAccountState(ownerAddress).catch(() => undefined);
    return wallet?.walletType === 'deposit-wallet' ? undefined : feeCollection;
  }

  #decorateOrderPreview(preview: OrderPreview, { address }: PredictSigner): OrderPreview {
    return {
      ...preview,
      orderType: this.#isFakOrderAllowed() ? OrderType.FAK : OrderType.FOK,
      feeRateBps: getPreviewFeeRateBpsForProtocol(),
      ...(this.isRateLimited(address) && { rateLimited: true }),
    };
  }

  /** The venue has asked for a pause. */
  isRateLimited(address: string): boolean {
    return (this.#rateLimits.get(address.toLowerCase()) ?? 0) > Date.now();
  }

  /** An order that is filled in part pays a part of its fee, which only an executor can draw. */
  #isFakOrderAllowed(): boolean {
    const { fakOrdersEnabled, feeCollection } = this.getFeatureFlags();
    return fakOrdersEnabled && Boolean(feeCollection?.permit2Enabled && feeCollection.executors.length > 0);
  }

  getPlaceOrderType({
    preview,
    permit2FeeReady,
    permit2AllowanceReady,
    manualFeeCollectionSupported = true,
  }: {
    preview: OrderPreview;
    permit2FeeReady: boolean;
    permit2AllowanceReady: boolean;
    manualFeeCollectionSupported?: boolean;
  }): OrderType {
    if (!this.#isFakOrderAllowed()) return OrderType.FOK;
    const owesFee = (preview.fees?.totalFee ?? 0) > 0 && manualFeeCollectionSupported;
    return owesFee && !(permit2FeeReady && permit2AllowanceReady) ? OrderType.FOK : OrderType.FAK;
  }

  /** Asks for a signature the first time. What it gives is secret. */
  async getApiKey({ signer }: { signer: PredictSigner }): Promise<ApiKeyCreds> {
    const key = signer.address.toLowerCase();
    const known = this.#credentials.get(key);
    if (known) return known;
    const { clobBaseUrl } = this.protocol.transport;
    const credentials = createApiKey({ signer, clobVersion: 'v2', clobBaseUrl });
    this.#credentials.set(key, credentials);
    credentials.catch(() => this.#credentials.delete(key));
    return credentials;
  }

  /** For work that nobody waits for, who would then be asked to sign. */
  protected async getKnownApiKey(address: Hex): Promise<ApiKeyCreds | undefined> {
    return this.#credentials.get(address.toLowerCase());
  }

  /** For a wallet that is erased: its credentials go with it. */
  override forgetAccounts(): void {
    super.forgetAccounts();
    for (const record of [this.#credentials, this.#rateLimits, this.#signedOrders, this.#following]) record.clear();
  }

  /** Gives what was really filled. Fails with a code, or with the venue's words, where nothing was. */
  async placeOrder(params: PlaceOrderParams): Promise<PlacedOrder> {
    const { signer } = params;
    try {
      return await this.#takeTurn(signer, () => this.#placeOrder(params));
    } finally {
      if (this.unsettledOrders.read(signer.address)) void this.#followUnsettledOrder(signer);
    }
  }

  #takeTurn<Result>({ address }: PredictSigner, run: () => Promise<Result>): Promise<Result> {
    const key = address.toLowerCase();
    const turn = this.#turns.get(key) ?? new Mutex();
    this.#turns.set(key, turn);
    return turn.run(run);
  }

  /** For an order that an earlier run of the app has sent. It signs, for which some owners need their device. Never fails. */
  async resumeUnsettledOrder(signer: PredictSigner): Promise<void> {
    if (!getPolymarketPlatform().isAllowed()) return;
    try {
      await this.getApiKey({ signer });
      await this.#followUnsettledOrder(signer);
    } catch (error) {
      log('PolymarketProvider: an earlier order cannot be asked about now', error);
    }
  }

  /** Asks, as long as it takes, what has become of an order without an answer, and tells of it. */
  async #followUnsettledOrder(signer: PredictSigner): Promise<void> {
    const key = signer.address.toLowerCase();
    if (this.#following.has(key)) return;
    this.#following.add(key);
    for (let look = 1; this.#following.has(key) && this.unsettledOrders.read(key); look++) {
      const apiKey = await this.getKnownApiKey(signer.address).catch(() => undefined);
      // Asked for new ones, the owner would have to sign without knowing why.
      if (!apiKey) break;
      await this.#takeTurn(signer, () => this.#askForUnsettledOrder(signer, apiKey)).catch((error) =>
        log('PolymarketProvider: nobody knows yet what has become of an order', error),
      );
      await wait(look < EAGER_LOOKS ? FOLLOW_INTERVAL_MS : LATER_INTERVAL_MS);
    }
    this.#following.delete(key);
  }

  async #askForUnsettledOrder(signer: PredictSigner, apiKey: ApiKeyCreds): Promise<void> {
    const earlier = this.unsettledOrders.read(signer.address);
    if (!earlier) return;
    const outcome = await lookUpOrder(this.#askFor(signer, apiKey, earlier));
    if (!hasEnded(outcome, earlier)) return;
    const placed = await this.#concludeOrder(signer, earlier, outcome);
    if (placed) this.#tellOfLateOrder(signer, earlier, placed);
  }

  async #placeOrder({ signer, preview }: PlaceOrderParams): Promise<PlacedOrder> {
    const wallet = await this.getKnownAccountState(signer.address);
    const apiKey = await this.getApiKey({ signer });
    const earlier = await this.#settleEarlierOrder(signer, apiKey, preview);
    if (earlier) return earlier;

    // Afterwards it may hold the new shares already, which would then be counted twice.
    const [prepared, position] = await Promise.all([
      wallet.walletType === 'safe'
        ? this.#prepareSafe({ signer, wallet, preview })
        : this.#prepareDepositWallet({ signer, wallet, preview }),
      this.findPositionOfOrder({ address: signer.address, preview }),
    ]);
    const isSafe = wallet.walletType === 'safe';
    const { protocol } = this;
    const order = buildProtocolUnsignedOrder({
      protocol,
      preview,
      makerAddress: wallet.address,
      signerAddress: isSafe ? signer.address : wallet.address,
      signatureType: isSafe ? SignatureType.POLY_GNOSIS_SAFE : SignatureType.POLY_1271,
    });
    const { exchange, negRiskExchange } = MATIC_CONTRACTS_V2;
    const verifyingContract = preview.negRisk ? negRiskExchange : exchange;
    const signature = await signProtocolOrder({ signer, protocol, order, verifyingContract });
    const orderType = this.getPlaceOrderType({
      preview,
      permit2FeeReady: prepared.feeAuthorization !== undefined,
      // Missing approvals go out with the order.
      permit2AllowanceReady: true,
      manualFeeCollectionSupported: isSafe,
    });
    const signed: SignedOrder = {
      orderId: getProtocolOrderHash({ protocol, order, verifyingContract }),
      preview,
      clobOrder: buildClobOrder({ order, signature, owner: apiKey.apiKey, orderType }),
      position,
      ...prepared,
    };
    if (!isSafe) {
      await this.syncDepositWalletBalanceAllowanceForOrderIfNeeded({
        protocol,
        signerAddress: signer.address,
        apiKey,
      });
    }
    return this.#submitOrder(signer, apiKey, signed);
  }

  /** The money may have been on its way for minutes, and the phone's clock be wrong: the venue's counts too. */
  async #checkTime({ endsAt, outcomeTokenId: tokenId }: OrderPreview): Promise<void> {
    if (endsAt === undefined) return;
    const { clobBaseUrl } = this.protocol.transport;
    const { timestamp = 0 } = await getOrderBook({ tokenId, clobVersion: 'v2', clobBaseUrl });
    if (Math.max(timestamp, correctedNow()) >= endsAt) throw new Error(PREDICT_ERROR_CODES.PREVIEW_NO_ORDER_BOOK);
  }

  async #prepareSafe({
    signer,
    wallet,
    preview,
  }: PlaceOrderParams & { wallet: PredictAccountState }): Promise<
    Pick<SignedOrder, 'allowances' | 'executor' | 'feeAuthorization'>
  > {
    const { address } = wallet;
    if (preview.side === Side.BUY) {
      const { marketFee = 0, totalFee: serviceFee = 0 } = preview.fees ?? {};
      const needed = BigInt(toBaseUnits(preview.maxAmountSpent + marketFee + serviceFee));
      await this.bringMoneyToSafe({ signer, safeAddress: address, needed });
    } else await this.#bringSharesToSell({ signer, wallet, preview });
    const [missing, legacy] = await Promise.all([
      inspectMissingRequirements({ address, requirements: getActiveV2AllowanceRequirements(this.protocol) }),
      preview.side === Side.BUY ? this.getLegacyUsdceBalance({ safeAddress: address }) : 0n,
    ]);
    const transactions = [
      ...(legacy > 0n ? buildWrapCalls({ recipient: address, amount: legacy }).map(toSafeTransaction) : []),
      ...compileRequirementTransactions(missing),
    ];
    let allowances: SignedOrder['allowances'];
    if (transactions.length > 0) {
      const nonce = await getNonce({ safeAddress: address });
      const txn = joinSafeTransactions(transactions);
      allowances = {
        to: address,
        data: await getSafeTransactionCallData({ signer, safeAddress: address, txn }),
        nonce,
      };
    }
    const { totalFee = 0, executors = [], permit2Enabled } = preview.fees ?? {};
    const [spender] = executors;
    if (!(totalFee > 0) || !permit2Enabled || !spender) return { ...(allowances && { allowances }) };
    const amount = BigInt(toBaseUnits(totalFee));
    const feeAuthorization = await createPermit2FeeAuthorization({ safeAddress: address, signer, amount, spender });
    return { ...(allowances && { allowances }), feeAuthorization, executor: spender };
  }

  async #prepareDepositWallet({
    signer,
    wallet,
    preview,
  }: PlaceOrderParams & { wallet: PredictAccountState }): Promise<Pick<SignedOrder, 'feeAuthorization'>> {
    const { protocol } = this;
    await this.ensureDepositWalletReady({
      ownerAddress: signer.address,
      depositWalletAddress: wallet.address,
      protocol,
      getSigner: () => signer,
    });
    if (preview.side === Side.BUY) {
      const cost = preview.maxAmountSpent + (preview.fees?.marketFee ?? 0);
      await this.bringMoneyToDepositWallet({
        signer,
        walletAddress: wallet.address,
        needed: BigInt(toBaseUnits(cost)),
      });
    } else await this.#bringSharesToSell({ signer, wallet, preview });
    return {};
  }

  #bringSharesToSell({ signer, wallet, preview }: PlaceOrderParams & { wallet: PredictAccountState }): Promise<void> {
    const needed = BigInt(toBaseUnits(preview.maxAmountSpent));
    return this.bringShares({ signer, wallet, tokenIds: [preview.outcomeTokenId], needed });
  }

  /** Leaves the wallet deployed and able to trade. */
  async ensureDepositWalletReady({
    ownerAddress,
    depositWalletAddress: walletAddress,
    protocol,
    getSigner,
  }: {
    ownerAddress: Hex;
    depositWalletAddress: Hex;
    protocol: PolymarketProtocol;
    getSigner: (address: Hex) => PredictSigner;
  }): Promise<void> {
    if (!(await isSmartContractAddress(walletAddress))) {
      try {
        await withWalletTurn(walletAddress, () => deployDepositWallet({ ownerAddress }));
        await waitForDepositWalletDeployed({ walletAddress });
        this.trackDepositWalletCreationMetric({ status: 'succeeded' });
      } catch (error) {
        const failureReason = error instanceof Error ? error.message : 'Unknown error';
        this.trackDepositWalletCreationMetric({ status: 'failed', failureReason });
        // The factory may have begun to put wallets elsewhere.
        this.invalidateAccountState(ownerAddress);
        throw error;
      }
    }
    const { transactions } = await planDepositWalletPreflight({ walletAddress, protocol });
    if (transactions.length === 0) return;
    await this.runFromDepositWallet({ signer: getSigner(ownerAddress), walletAddress, calls: transactions });
  }

  trackDepositWalletCreationMetric(outcome: { status: 'succeeded' | 'failed'; failureReason?: string }): void {
    this.onWalletCreation?.(outcome);
  }

  protected runFromDepositWallet({
    calls,
    ...batch
  }: Omit<DepositWalletBatch, 'calls'> & { calls: readonly WalletCall[] }): Promise<Hex> {
    return runDepositWalletBatch({ ...batch, calls: calls.map(({ to, data }) => ({ target: to, value: '0', data })) });
  }

  /** Fetches what the owner has in a wallet of the older kind, where the newer one holds too little. */
  protected async bringMoneyToDepositWallet({
    signer,
    walletAddress,
    needed,
  }: {
    signer: PredictSigner;
    walletAddress: Hex;
    needed: bigint;
  }): Promise<void> {
    const { tradingToken } = this.protocol.collateral;
    if ((await getRawBalance({ address: walletAddress, tokenAddress: tradingToken })) >= needed) return;
    const { safeAddress, trading, legacy } = await this.getSafeMoney(signer.address);
    if (trading + legacy === 0n) return;
    const calls = [
      ...(legacy > 0n ? buildWrapCalls({ recipient: walletAddress, amount: legacy }) : []),
      ...(trading > 0n ? [{ to: tradingToken, data: encodeErc20Transfer({ to: walletAddress, value: trading }) }] : []),
    ];
    const txn = joinSafeTransactions(calls.map(toSafeTransaction));
    const data = await getSafeTransactionCallData({ signer, safeAddress, txn });
    await this.runFromDepositWallet({ signer, walletAddress, calls: [{ to: safeAddress, data }] });
    this.noteMoneyMoved({ ownerAddress: signer.address });
  }

  /** The other way round: for an older wallet that holds less than its owner has. */
  protected async bringMoneyToSafe({
    signer,
    safeAddress,
    needed,
  }: {
    signer: PredictSigner;
    safeAddress: Hex;
    needed: bigint;
  }): Promise<void> {
    const { tradingToken } = this.protocol.collateral;
    const [own, legacy] = await Promise.all([
      getRawBalance({ address: safeAddress, tokenAddress: tradingToken }),
      this.getLegacyUsdceBalance({ safeAddress }),
    ]);
    if (own + legacy >= needed) return;
    const { trading, walletAddress } = await this.getDepositWalletMoney(signer.address);
    if (!walletAddress || trading === 0n) return;
    const transfer = { to: tradingToken, data: encodeErc20Transfer({ to: safeAddress, value: trading }) };
    await this.runFromDepositWallet({ signer, walletAddress, calls: [transfer] });
    this.noteMoneyMoved({ ownerAddress: signer.address });
  }

  /** Fetches shares that lie in the owner's other wallet: all, or as soon as the one that trades holds too few. */
  protected async bringShares({
    signer,
    wallet,
    tokenIds,
    needed,
  }: {
    signer: PredictSigner;
    wallet: PredictAccountState;
    tokenIds: readonly string[];
    needed?: bigint;
  }): Promise<void> {
    const other = await this.findOtherWallet(signer.address);
    if (!other) return;
    const { address: to, walletType } = wallet;
    const calls: WalletCall[] = [];
    for (const tokenId of new Set(tokenIds)) {
      if (needed !== undefined && (await getOutcomeTokenBalance({ owner: to, tokenId })) >= needed) continue;
      const amount = await getOutcomeTokenBalance({ owner: other, tokenId });
      const data = encodeErc1155Transfer({ from: other, to, tokenId, amount });
      if (amount > 0n) calls.push({ to: MATIC_CONTRACTS_V2.conditionalTokens, data });
    }
    if (calls.length === 0) return;
    if (walletType === 'safe') {
      await this.runFromDepositWallet({ signer, walletAddress: other, calls });
      return;
    }
    await this.ensureDepositWalletReady({
      ownerAddress: signer.address,
      depositWalletAddress: to,
      protocol: this.protocol,
      getSigner: () => signer,
    });
    const txn = joinSafeTransactions(calls.map(toSafeTransaction));
    const data = await getSafeTransactionCallData({ signer, safeAddress: other, txn });
    await this.runFromDepositWallet({ signer, walletAddress: to, calls: [{ to: other, data }] });
  }

  /** Never fails: the venue looks by itself as well, only later. */
  async syncDepositWalletBalanceAllowanceForOrderIfNeeded(
    request: Parameters<typeof syncDepositWalletCollateralBalanceAllowance>[0],
  ): Promise<void> {
    try {
      await syncDepositWalletCollateralBalanceAllowance(request);
    } catch (error) {
      const operation = 'deposit_wallet_order_balance_allowance_sync';
      log('PolymarketProvider: Deposit wallet order balance-allowance sync failed', { operation, error });
      const extras = { operation, walletType: 'deposit-wallet' };
      reportFailure('placeOrder:depositWalletBalanceAllowanceSync', error, extras);
    }
  }

  /** Sends the order until somebody says what has become of it. */
  async #submitOrder(
    signer: PredictSigner,
    apiKey: ApiKeyCreds,
    signed: SignedOrder,
    { wasSent = false } = {},
  ): Promise<PlacedOrder> {
    await this.#checkTime(signed.preview);
    const { address } = signer;
    const key = address.toLowerCase();
    const question = this.#askFor(signer, apiKey, signed);
    const { marketId, maxAmountSpent, minAmountReceived, outcomeTokenId, side, tickSize } = signed.preview;
    const preview = { marketId, maxAmountSpent, minAmountReceived, outcomeTokenId, side, tickSize };
    this.#signedOrders.set(key, signed);
    for (let attempt = 1; attempt <= SUBMIT_ATTEMPTS; attempt++) {
      // On the disk before the venue may have it: whoever starts anew after a crash must not buy it twice.
      await this.unsettledOrders.write(address, { orderId: signed.orderId, sentAt: Date.now(), preview });
      const result = await submitProtocolClobOrder({
        protocol: this.protocol,
        headers: await this.#signRequest(signer, apiKey, signed.clobOrder),
        clobOrder: signed.clobOrder,
        feeAuthorization: signed.feeAuthorization,
        executor: signed.executor,
        allowancesTx: await getOpenAllowances(signed),
      });
      if (result.success) {
        const outcome = readSubmittedOrder(result.response);
        return this.#finishOrder(signer, signed, outcome.status === 'waiting' ? await followOrder(question) : outcome);
      }
      if (result.isRateLimited) this.#rateLimits.set(key, Date.now() + RATE_LIMIT_MS);
      if (!result.isUnknown) {
        // It had come in before, and its answer was lost.
        if (/duplicated/i.test(result.error)) return this.#finishOrder(signer, signed, await followOrder(question));
        if (wasSent || attempt > 1) {
          // The first may have spent the money, or the book, that this one lacks.
          const first = await followOrder(question, { polls: LATE_ORDER_POLLS });
          if (first.status !== 'missing') return this.#finishOrder(signer, signed, first);
        }
        await this.#forgetUnsettledOrder(address);
        if (/api key/i.test(result.error)) this.#credentials.delete(key);
        throwPlaceOrderError(result.error, signed.preview.side);
      }
      log('PolymarketProvider: nobody knows yet whether an order was taken', { attempt, error: result.error });
      const outcome = await lookUpOrder(question).catch(() => undefined);
      if (outcome && outcome.status !== 'missing') {
        return this.#finishOrder(signer, signed, outcome.status === 'waiting' ? await followOrder(question) : outcome);
      }
      await wait(RESUBMIT_DELAY_MS);
    }
    throw new Error(PREDICT_ERROR_CODES.PLACE_ORDER_FAILED);
  }

  #askFor(
    { address: ownerAddress }: PredictSigner,
    apiKey: ApiKeyCreds,
    { orderId, preview }: Pick<UnsettledOrder, 'orderId' | 'preview'>,
  ) {
    return { protocol: this.protocol, ownerAddress, apiKey, orderId, side: preview.side };
  }

  #signRequest({ address }: PredictSigner, apiKey: ApiKeyCreds, clobOrder: ClobOrder) {
    const l2HeaderArgs = { method: 'POST', requestPath: '/order', body: JSON.stringify(clobOrder) };
    return getL2Headers({ l2HeaderArgs, address, apiKey });
  }

  async #finishOrder({ address }: PredictSigner, signed: SignedOrder, outcome: OrderOutcome): Promise<PlacedOrder> {
    const { orderId, preview, position } = signed;
    // One that is still open is followed, and looked up before the next is placed.
    if (outcome.status === 'waiting' || outcome.status === 'missing') {
      throw new Error(PREDICT_ERROR_CODES.PLACE_ORDER_FAILED);
    }
    await this.#forgetUnsettledOrder(address);
    if (signed.allowances) this.noteMoneyMoved({ ownerAddress: address });
    if (outcome.status === 'unfilled') throwPlaceOrderError(NOT_FILLED, preview.side);
    const { spentAmount, receivedAmount } = toCredibleFill(outcome, preview);
    this.noteFilledOrder({ address, preview, spentAmount, receivedAmount, ...position });
    return { orderId, spentAmount, receivedAmount };
  }

  async #forgetUnsettledOrder(ownerAddress: string): Promise<void> {
    this.#signedOrders.delete(ownerAddress.toLowerCase());
    // Left on the disk, it is asked about once more.
    await this.unsettledOrders.write(ownerAddress, undefined).catch((error) => reportFailure('placeOrder', error));
  }

  /** An order whose end its owner has not heard of comes first: the new one may be the same, tried again. */
  async #settleEarlierOrder(
    signer: PredictSigner,
    apiKey: ApiKeyCreds,
    preview: OrderPreview,
  ): Promise<PlacedOrder | undefined> {
    const earlier = this.unsettledOrders.read(signer.address);
    if (!earlier) return undefined;
    const key = signer.address.toLowerCase();
    const isRetry = isRetryOf(earlier, preview);
    const signed = this.#signedOrders.get(key);
    // Sent again, it would accept what was offered then, which may be far less than the user has just been shown.
    const isAsGood = earlier.preview.minAmountReceived >= preview.minAmountReceived;
    for (let look = 1; look <= MOST_LOOKS; look++) {
      const outcome = await lookUpOrder(this.#askFor(signer, apiKey, earlier)).catch(() => {
        // The venue may have forgotten them, and no order would ever go out again.
        this.#credentials.delete(key);
        throw new Error(PREDICT_ERROR_CODES.PLACE_ORDER_FAILED);
      });
      if (outcome.status === 'missing' && isRetry && isAsGood && signed) {
        return this.#submitOrder(signer, apiKey, signed, { wasSent: true });
      }
      if (hasEnded(outcome, earlier)) {
        const placed = await this.#concludeOrder(signer, earlier, outcome);
        if (isRetry) return placed;
        if (placed) this.#tellOfLateOrder(signer, earlier, placed);
        return undefined;
      }
      await wait(FOLLOW_INTERVAL_MS / 2);
    }
    throw new Error(PREDICT_ERROR_CODES.PLACE_ORDER_FAILED);
  }

  /** Nothing for one that has bought nothing. */
  async #concludeOrder(
    signer: PredictSigner,
    { orderId, preview }: UnsettledOrder,
    outcome: OrderOutcome,
  ): Promise<PlacedOrder | undefined> {
    const signed = this.#signedOrders.get(signer.address.toLowerCase());
    if (signed && outcome.status === 'filled') return this.#finishOrder(signer, signed, outcome);
    await this.#forgetUnsettledOrder(signer.address);
    return outcome.status === 'filled' ? { orderId, ...toCredibleFill(outcome, preview) } : undefined;
  }

  #tellOfLateOrder(
    { address: ownerAddress }: PredictSigner,
    { preview }: UnsettledOrder,
    { spentAmount, receivedAmount }: PlacedOrder,
  ): void {
    this.onLateOrder?.({ ownerAddress, preview, spentAmount, receivedAmount });
  }
}

const hasEnded = ({ status }: OrderOutcome, earlier: UnsettledOrder): boolean =>
  status === 'missing' ? !canStillComeIn(earlier) : status !== 'waiting';

/** The call that gives approvals, while it has not run. */
async function getOpenAllowances({ allowances }: SignedOrder): Promise<{ to: Hex; data: Hex } | undefined> {
  if (!allowances) return undefined;
  const { to, data, nonce } = allowances;
  return (await getNonce({ safeAddress: to })) === nonce ? { to, data } : undefined;
}

const NOT_FILLED = "order couldn't be fully filled";

export function throwPlaceOrderError(failure: string | undefined, side: Side): never {
  // The second is what the venue says of an order that may be filled in part, and found nothing at all.
  if (failure?.includes(NOT_FILLED) || failure?.includes('no orders found to match')) {
    throw new Error(
      side === Side.BUY
        ? PREDICT_ERROR_CODES.BUY_ORDER_NOT_FULLY_FILLED
        : PREDICT_ERROR_CODES.SELL_ORDER_NOT_FULLY_FILLED,
    );
  }
  if (failure?.includes('not available in your region') || failure?.includes('unable to access this provider')) {
    throw new Error(PREDICT_ERROR_CODES.NOT_ELIGIBLE);
  }
  throw new Error(failure || PREDICT_ERROR_CODES.PLACE_ORDER_FAILED);
}
