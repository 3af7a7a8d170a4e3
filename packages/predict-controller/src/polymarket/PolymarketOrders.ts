import { correctedNow, isYoungerThan, Mutex, wait } from '@nembra/controller-host';
import { type Hex, isSameAddress } from '@nembra/primitives';
import { OrderType, SignatureType } from '../constants';
import { ensureError, PREDICT_ERROR_CODES } from '../errors';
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
  type ClobSubmitResult,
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
import { canStillComeIn, isRetryOf, LATE_MS, readAgreedAmount, type UnsettledOrder } from './unsettledOrders';
import {
  followOrder,
  LookUpRefusal,
  lookUpOrder,
  type OrderOutcome,
  readSubmittedOrder,
  toCredibleFill,
} from './venueOrders';

const RATE_LIMIT_MS = 10_000;
const SUBMIT_ATTEMPTS = 5;
const RESUBMIT_DELAY_MS = 2000;
/** One per second, after a refusal, for as long as an earlier attempt can still arrive. */
const LATE_ORDER_POLLS = 60;
/** One per second, for longer than an order can be delayed. */
const MOST_LOOKS = 90;
const EAGER_LOOKS = 60;
const FOLLOW_INTERVAL_MS = 2000;
const LATER_INTERVAL_MS = 60_000;

/** A signed order with everything that is sent with it. It stays the same for each attempt. */
type SignedOrder = {
  orderId: Hex;
  preview: OrderPreview;
  clobOrder: ClobOrder;
  feeAuthorization?: Permit2FeeAuthorization;
  executor?: Hex;
  /** A call of a Safe wallet, which can run only once. */
  allowances?: { to: Hex; data: Hex; nonce: bigint };
  /** When it was last sent, by a clock that nobody can set. */
  steadySentAt?: number;
  position: Awaited<ReturnType<PolymarketAccounts['findPositionOfOrder']>>;
};

/** The result of an order that was sent, and that the venue may still fill. */
const UNKNOWN = 'unknown';
type AwaitedOrder = { result: Promise<PlacedOrder>; settle(result: Promise<PlacedOrder>): void };

export const toSafeTransaction = ({ to, data }: WalletCall): SafeTransaction => ({
  to,
  data,
  value: '0',
  operation: OperationType.Call,
});

/** Previews and places orders, one at a time for each account. */
export abstract class PolymarketOrders extends PolymarketAccounts implements PredictOrderProvider {
  readonly #credentials = new Map<string, Promise<ApiKeyCreds>>();
  readonly #turns = new Map<string, Mutex>();
  readonly #rateLimits = new Map<string, number>();
  /** By owner, the order whose result is not known yet. After a restart, only its stored record is left. */
  readonly #signedOrders = new Map<string, SignedOrder>();
  /** Owners whose order is polled until its result is known. */
  readonly #following = new Set<string>();
  /** By order id, the orders for whose result a caller waits. */
  readonly #awaited = new Map<Hex, AwaitedOrder>();
  /** Orders that wait for their turn. Each settles the earlier order itself, because it may be a retry of it. */
  readonly #queued = new Set<PlaceOrderParams>();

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

  /**
   * The fees that can be collected: none from a deposit wallet. While the kind of wallet is unknown, they are included.
   */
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

  /** True while the venue has asked for a pause. */
  isRateLimited(address: string): boolean {
    return isYoungerThan(RATE_LIMIT_MS, this.#rateLimits.get(address.toLowerCase()) ?? 0);
  }

  /** A partly filled order owes a part of its fee, which only an executor can collect. */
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

  /** Asks for a signature the first time. The result is secret. */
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

  /** For background work, which must not ask the user for a signature. */
  protected async getKnownApiKey(address: Hex): Promise<ApiKeyCreds | undefined> {
    return this.#credentials.get(address.toLowerCase());
  }

  /** Also deletes the credentials. */
  override forgetAccounts(): void {
    super.forgetAccounts();
    for (const record of [this.#credentials, this.#rateLimits, this.#signedOrders, this.#following, this.#awaited]) {
      record.clear();
    }
  }

  /**
   * Resolves to what was filled. Rejects with an error code, or with the venue's text, when nothing was. An order whose
   * answer was lost can still be filled, so this waits until the venue tells, or until the order can no longer arrive.
   */
  async placeOrder(params: PlaceOrderParams): Promise<PlacedOrder> {
    const { signer } = params;
    this.#queued.add(params);
    try {
      const { result } = await this.#takeTurn(signer, async () => {
        this.#queued.delete(params);
        const placed = await this.#placeOrder(params);
        // In an object, so that the turn does not wait for the result, which is asked for in later turns.
        return placed === UNKNOWN ? this.#awaitResult(signer) : { result: placed };
      });
      return result;
    } finally {
      if (this.unsettledOrders.read(signer.address)) void this.#followUnsettledOrder(signer);
    }
  }

  #awaitResult({ address }: PredictSigner): AwaitedOrder {
    const orderId = this.unsettledOrders.read(address)?.orderId;
    let settle: AwaitedOrder['settle'] = () => {};
    const result = new Promise<PlacedOrder>((resolve) => {
      settle = resolve;
    });
    // The wallet was erased in the meantime, and the next one must not hear of its orders.
    if (!orderId) return { result, settle };
    const awaited = this.#awaited.get(orderId) ?? { result, settle };
    this.#awaited.set(orderId, awaited);
    return awaited;
  }

  #takeTurn<Result>({ address }: PredictSigner, run: () => Promise<Result>): Promise<Result> {
    const key = address.toLowerCase();
    const turn = this.#turns.get(key) ?? new Mutex();
    this.#turns.set(key, turn);
    return turn.run(run);
  }

  /**
   * Follows an order that was sent before the app restarted. Signs, for which some owners need their device. Never
   * rejects.
   */
  async resumeUnsettledOrder(signer: PredictSigner): Promise<void> {
    if (!getPolymarketPlatform().isAllowed()) return;
    try {
      await this.getApiKey({ signer });
      await this.#followUnsettledOrder(signer);
    } catch (error) {
      log('PolymarketProvider: an earlier order cannot be asked about now', error);
    }
  }

  /** Polls an order without an answer until its result is known, and reports a fill. */
  async #followUnsettledOrder(signer: PredictSigner): Promise<void> {
    const key = signer.address.toLowerCase();
    if (this.#following.has(key)) return;
    this.#following.add(key);
    let apiKey: ApiKeyCreds | undefined;
    let refusals = 0;
    for (let look = 1; this.#following.has(key) && this.unsettledOrders.read(key); look++) {
      // Another order may have given up credentials that the venue still accepts. New ones would ask the owner for a
      // signature without an apparent reason.
      const known = (await this.getKnownApiKey(signer.address).catch(() => undefined)) ?? apiKey;
      if (!known) break;
      apiKey = known;
      await this.#takeTurn(signer, () => this.#askForUnsettledOrder(signer, known)).catch(async (error) => {
        log('PolymarketProvider: nobody knows yet what has become of an order', error);
        const orderId = this.unsettledOrders.read(signer.address)?.orderId;
        if (!(error instanceof LookUpRefusal && orderId && this.#awaited.has(orderId))) return;
        // The owner waits for the order, and so knows what a signature is for. It is not asked for at every look.
        if (refusals++ % EAGER_LOOKS > 0) return;
        this.#credentials.delete(key);
        await this.getApiKey({ signer }).catch(() => undefined);
      });
      await wait(look < EAGER_LOOKS ? FOLLOW_INTERVAL_MS : LATER_INTERVAL_MS);
    }
    this.#following.delete(key);
  }

  async #askForUnsettledOrder(signer: PredictSigner, apiKey: ApiKeyCreds): Promise<void> {
    const earlier = this.unsettledOrders.read(signer.address);
    if (!earlier) return;
    const outcome = await lookUpOrder(this.#askFor(signer, apiKey, earlier));
    const isNextQueued = [...this.#queued].some(({ signer: { address } }) => isSameAddress(address, signer.address));
    if (isNextQueued || !this.#hasEnded(signer, earlier, outcome)) return;
    const placed = await this.#concludeOrder(signer, earlier, outcome);
    this.#tellResult(signer, earlier, { outcome, placed });
  }

  async #placeOrder({ signer, preview }: PlaceOrderParams): Promise<PlacedOrder | typeof UNKNOWN> {
    const wallet = await this.getKnownAccountState(signer.address);
    const apiKey = await this.getApiKey({ signer });
    const earlier = await this.#settleEarlierOrder(signer, apiKey, preview);
    if (earlier) return earlier;

    // Read before the order is sent: later it may include the new shares, which would be counted twice.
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
      // Missing approvals are sent with the order.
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

  /** The deposit may have taken minutes, and the phone's clock may be wrong, so the venue's time is checked too. */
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

  /** Deploys the wallet if necessary, and gives the approvals that trading needs. */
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
        // The factory may now deploy wallets at other addresses.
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

  /** Moves the money of the owner's Safe wallet to the deposit wallet if that holds too little. */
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

  /** Moves the money of the owner's deposit wallet to the Safe wallet if that holds too little. */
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

  /**
   * Moves shares from the owner's other wallet: all of them, or with `needed`, only if the trading wallet holds fewer.
   */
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

  /** Never rejects: the venue also updates its record by itself, only later. */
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

  /** Sends the order, and again a few times if its answer is lost. */
  async #submitOrder(
    signer: PredictSigner,
    apiKey: ApiKeyCreds,
    signed: SignedOrder,
  ): Promise<PlacedOrder | typeof UNKNOWN> {
    await this.#checkTime(signed.preview);
    const { address } = signer;
    const key = address.toLowerCase();
    const question = this.#askFor(signer, apiKey, signed);
    const { marketId, maxAmountSpent, minAmountReceived, outcomeTokenId, side, tickSize } = signed.preview;
    const agreedAmount = readAgreedAmount(signed.preview);
    const preview = { agreedAmount, marketId, maxAmountSpent, minAmountReceived, outcomeTokenId, side, tickSize };
    this.#signedOrders.set(key, signed);
    // Once the wallet is erased, its order must be neither sent again nor stored.
    for (let attempt = 1; attempt <= SUBMIT_ATTEMPTS && this.#signedOrders.get(key) === signed; attempt++) {
      let result: ClobSubmitResult;
      try {
        // Stored before it is sent: after a crash, a retry must not buy it twice.
        await this.unsettledOrders.write(address, { orderId: signed.orderId, sentAt: Date.now(), preview });
        signed.steadySentAt = performance.now();
        result = await submitProtocolClobOrder({
          protocol: this.protocol,
          headers: await this.#signRequest(signer, apiKey, signed.clobOrder),
          clobOrder: signed.clobOrder,
          feeAuthorization: signed.feeAuthorization,
          executor: signed.executor,
          allowancesTx: await getOpenAllowances(signed),
        });
      } catch (error) {
        // This attempt was not sent, but an earlier one may have arrived.
        if (attempt > 1) result = { success: false, error: ensureError(error).message, isUnknown: true };
        else {
          await this.#forgetUnsettledOrder(address);
          throw error;
        }
      }
      if (result.success) {
        const outcome = readSubmittedOrder(result.response);
        return this.#finishOrder(signer, signed, outcome.status === 'waiting' ? await followOrder(question) : outcome);
      }
      if (result.isRateLimited) this.#rateLimits.set(key, Date.now());
      if (!result.isUnknown) {
        // An earlier attempt had arrived, and its answer was lost.
        if (/duplicated/i.test(result.error)) return this.#finishOrder(signer, signed, await followOrder(question));
        if (attempt > 1) {
          // An earlier attempt may have been filled, and used the money or the offers that this one lacks.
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
    return UNKNOWN;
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

  async #finishOrder(
    signer: PredictSigner,
    signed: SignedOrder,
    outcome: OrderOutcome,
  ): Promise<PlacedOrder | typeof UNKNOWN> {
    if (outcome.status === 'waiting' || outcome.status === 'missing') return UNKNOWN;
    const placed = await this.#concludeOrder(signer, signed, outcome);
    return placed ?? throwPlaceOrderError(NOT_FILLED, signed.preview.side);
  }

  async #forgetUnsettledOrder(ownerAddress: string): Promise<void> {
    this.#signedOrders.delete(ownerAddress.toLowerCase());
    // If the record stays on the disk, the order is only checked once more.
    await this.unsettledOrders.write(ownerAddress, undefined).catch((error) => reportFailure('placeOrder', error));
  }

  /**
   * Finds out what became of the owner's last order before a new one is placed: the new one may be a retry of it. Resolves
   * to undefined if the new one has to be placed.
   */
  async #settleEarlierOrder(
    signer: PredictSigner,
    apiKey: ApiKeyCreds,
    preview: OrderPreview,
  ): Promise<PlacedOrder | typeof UNKNOWN | undefined> {
    const earlier = this.unsettledOrders.read(signer.address);
    if (!earlier) return undefined;
    const isRetry = isRetryOf(earlier, preview);
    for (let look = 1; look <= MOST_LOOKS; look++) {
      const outcome = await lookUpOrder(this.#askFor(signer, apiKey, earlier)).catch((error) => {
        // The venue may no longer accept the credentials; kept, they would block every later order. A retry is followed
        // with them, and they are renewed there.
        if (error instanceof LookUpRefusal && !isRetry) this.#credentials.delete(signer.address.toLowerCase());
      });
      if (!outcome) break;
      if (this.#hasEnded(signer, earlier, outcome)) {
        const placed = await this.#concludeOrder(signer, earlier, outcome);
        // That an order of an earlier day has failed would be taken for a failure of the new one.
        const isNews = placed !== undefined && !isRetry;
        if (isNews || this.#awaited.has(earlier.orderId)) this.#tellResult(signer, earlier, { outcome, placed });
        return isRetry ? placed : undefined;
      }
      await wait(FOLLOW_INTERVAL_MS / 2);
    }
    if (isRetry) return UNKNOWN;
    // The new order was not sent.
    throw new Error(PREDICT_ERROR_CODES.PLACE_ORDER_FAILED);
  }

  #hasEnded({ address }: PredictSigner, earlier: UnsettledOrder, { status }: OrderOutcome): boolean {
    if (status !== 'missing') return status !== 'waiting';
    const { steadySentAt = -Infinity } = this.#signedOrders.get(address.toLowerCase()) ?? {};
    return !canStillComeIn(earlier) && performance.now() - steadySentAt >= LATE_MS;
  }

  /** Resolves to undefined if the order bought or sold nothing. */
  async #concludeOrder(
    { address }: PredictSigner,
    { orderId, preview }: Pick<UnsettledOrder, 'orderId' | 'preview'>,
    outcome: OrderOutcome,
  ): Promise<PlacedOrder | undefined> {
    const signed = this.#signedOrders.get(address.toLowerCase());
    await this.#forgetUnsettledOrder(address);
    if (signed?.allowances) this.noteMoneyMoved({ ownerAddress: address });
    if (outcome.status !== 'filled') return undefined;
    const fill = toCredibleFill(outcome, preview);
    if (signed) this.noteFilledOrder({ address, preview: signed.preview, ...fill, ...signed.position });
    return { orderId, ...fill };
  }

  /** Gives the result of an order to the caller that waits for it. After a restart there is none, and it is reported. */
  #tellResult(
    { address: ownerAddress }: PredictSigner,
    { orderId, preview }: UnsettledOrder,
    { outcome, placed }: { outcome: OrderOutcome; placed: PlacedOrder | undefined },
  ): void {
    const awaited = this.#awaited.get(orderId);
    this.#awaited.delete(orderId);
    const readResult = async () =>
      placed ?? throwPlaceOrderError(outcome.status === 'unfilled' ? NOT_FILLED : undefined, preview.side);
    if (awaited) awaited.settle(readResult());
    else {
      const { spentAmount, receivedAmount } = placed ?? { spentAmount: 0, receivedAmount: 0 };
      this.onLateOrder?.({ ownerAddress, preview, spentAmount, receivedAmount });
    }
  }
}

/** The call that gives the approvals, unless it has already run. */
async function getOpenAllowances({ allowances }: SignedOrder): Promise<{ to: Hex; data: Hex } | undefined> {
  if (!allowances) return undefined;
  const { to, data, nonce } = allowances;
  return (await getNonce({ safeAddress: to })) === nonce ? { to, data } : undefined;
}

const NOT_FILLED = "order couldn't be fully filled";

export function throwPlaceOrderError(failure: string | undefined, side: Side): never {
  // The second text is the venue's answer when an order that may be filled in part finds no match.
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
