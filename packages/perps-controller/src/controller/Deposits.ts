import { correctedNow, isYoungerThan, withTimeLimit } from '@nembra/controller-host';
import { formatChainIdToHex, isPositiveDecimal, isSameAddress, ORIGIN_NEMBRA, toHex } from '@nembra/primitives';
import {
  findReplacement,
  isFinalStatus,
  isOnItsWay,
  type TransactionError,
  type TransactionMeta,
  TransactionStatus,
  TransactionType,
} from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import { PERPS_ERROR_CODES } from '../constants/errorCodes';
import { DEPOSIT_CONSTANTS, USDC_DECIMALS, USDC_SYMBOL } from '../constants/hyperLiquidConfig';
import type { PerpsProvider } from '../types/provider';
import type { DecimalText, PerpsOrderParams, PerpsOrderResult, PerpsUserHistoryItem } from '../types/records';
import { ensureError, perpsError } from '../utils/errors';
import { generatePerpsId } from '../utils/generatePerpsId';
import { getSelectedAddress, isSelected, type PerpsHost } from './host';
import {
  getPerpsNetwork,
  isInFlight,
  isInFlightOn,
  type PerpsControllerState,
  type PerpsDepositRequest,
  type PerpsDepositResult,
} from './state';
import { decodeUsdcTransfer, encodeUsdcTransfer } from './usdcTransfer';

const LEDGER_LIMIT_MS = 3_000;
/** The largest expected difference between the exchange's clock and the phone's. */
const CLOCK_TOLERANCE_MS = 26 * 3_600_000;
/** Older orders are not placed: the user may have forgotten them. */
export const ORDER_LIFETIME_MS = 30 * 60_000;
const SERVICE_TOLERANCE = 0.25;
/** Requests kept for the history. */
const KEPT_REQUESTS = 50;

export type PerpsDepositParams = {
  /** In dollars; the exchange's minimum by default. The user can change it in the confirmation. */
  amount?: DecimalText;
};

/** The transaction waits for the user's approval; `result` is its hash once it has been sent. */
export type PerpsStartedDeposit = { transactionId: string; result: Promise<string> };

type Options = {
  getProvider(): PerpsProvider | null;
  /** During a network switch, a deposit could not be assigned to a network. */
  isReinitializing(): boolean;
  placeOrder(order: PerpsOrderParams): Promise<PerpsOrderResult>;
  /** Called once the transaction is sent, after which the exchange's ledger may list it. */
  onSent(): void;
};

/** Pays dollars to the exchange's bridge, and places the order that a deposit was made for. */
export class Deposits {
  readonly #host: PerpsHost;
  readonly #options: Options;
  /** The order of each deposit request. Kept in memory only: an order must not outlive its session. */
  readonly #orders = new Map<string, PerpsOrderParams>();
  readonly #opening = new Map<string, Promise<PerpsStartedDeposit>>();
  /** Requests whose transaction is still being created. */
  readonly #unrecorded = new Set<string>();

  constructor(host: PerpsHost, options: Options) {
    this.#host = host;
    this.#options = options;
  }

  /** Repeated calls during preparation return the same transaction. */
  start(params: PerpsDepositParams, order?: PerpsOrderParams): Promise<PerpsStartedDeposit> {
    const key = JSON.stringify([params, order]);
    const running = this.#opening.get(key);
    if (running) return running;
    const opening = this.#start(params, order).finally(() => this.#opening.delete(key));
    this.#opening.set(key, opening);
    return opening;
  }

  async #start(
    { amount = DEPOSIT_CONSTANTS.MinAmount }: PerpsDepositParams,
    order?: PerpsOrderParams,
  ): Promise<PerpsStartedDeposit> {
    const { clientConfig, messenger, state, update, flush } = this.#host;
    if (this.#options.isReinitializing()) throw perpsError(PERPS_ERROR_CODES.CLIENT_REINITIALIZING);
    checkDepositAmount(amount);
    if (order) checkOrder(order);
    const accountAddress = getSelectedAddress(this.#host);
    if (!accountAddress) throw perpsError(PERPS_ERROR_CODES.NO_ACCOUNT_SELECTED);
    const network = getPerpsNetwork(state);
    const { chainId, contractAddress, tokenAddress } = clientConfig.hyperliquid.bridges[network];
    const hexChainId = formatChainIdToHex(chainId);
    const networkClientId = messenger.call('NetworkController:findNetworkClientIdByChainId', hexChainId);
    const request: PerpsDepositRequest = {
      id: generatePerpsId('deposit'),
      timestamp: Date.now(),
      amount,
      asset: USDC_SYMBOL,
      accountAddress,
      network,
      status: 'pending',
      success: false,
      ledgerTime: await this.#readLedgerTime(accountAddress),
      ...(order && { order: 'waiting' }),
    };
    if (order) this.#orders.set(request.id, order);
    this.#unrecorded.add(request.id);
    update((draft) => {
      draft.depositRequests = [...draft.depositRequests, request].slice(-KEPT_REQUESTS);
      recount(draft);
    });
    try {
      await flush();
      if (this.#options.isReinitializing()) throw perpsError(PERPS_ERROR_CODES.CLIENT_REINITIALIZING);
      if (!isSelected(this.#host, accountAddress) || getPerpsNetwork(this.#host.state) !== network) {
        throw perpsError(PERPS_ERROR_CODES.ACCOUNT_CHANGED);
      }
      const data = encodeUsdcTransfer({ recipient: contractAddress, amount });
      const type = order ? TransactionType.perpsDepositAndOrder : TransactionType.perpsDeposit;
      const { transactionMeta, result } = await messenger.call(
        'TransactionController:addTransaction',
        { from: accountAddress as `0x${string}`, to: tokenAddress, value: toHex(0), data },
        { networkClientId, origin: ORIGIN_NEMBRA, type, actionId: request.id, isInternal: true },
      );
      const transactionId = transactionMeta.id;
      update((draft) => {
        draft.lastDepositTransactionId = transactionId;
        change(draft, request.id, { transactionId });
      });
      // Failures are reported through the request's own record.
      result.catch(() => {});
      return { transactionId, result };
    } catch (error) {
      this.#fail(request.id, ensureError(error).message);
      throw error;
    } finally {
      this.#unrecorded.delete(request.id);
    }
  }

  /** The exchange's time of today's newest ledger entry: older deposits must not complete this one. */
  async #readLedgerTime(accountAddress: string): Promise<number> {
    const startTime = correctedNow() - CLOCK_TOLERANCE_MS;
    const unknown = correctedNow() - 60_000;
    const provider = this.#options.getProvider();
    if (!provider) return unknown;
    try {
      const params = { accountId: `eip155:1:${accountAddress}`, startTime, mustBeComplete: true };
      const history = await withTimeLimit(provider.getUserHistory(params), LEDGER_LIMIT_MS, () => undefined);
      return history ? Math.max(startTime, ...history.map(({ timestamp }) => timestamp)) : unknown;
    } catch {
      return unknown;
    }
  }

  /** Follows a deposit's transaction, or the transaction that replaced it. */
  followTransaction(transaction: TransactionMeta, transactions: readonly TransactionMeta[]): void {
    const { id, status, hash, txParams } = transaction;
    const request = this.#host.state.depositRequests.find(
      (one) => isInFlight(one) && (one.transactionId === id || one.id === transaction.actionId),
    );
    if (!request) return;
    const replacement = findReplacement(transaction, transactions);
    if (replacement) {
      this.#change(request.id, { transactionId: replacement.id });
      this.followTransaction(replacement, transactions);
      return;
    }
    if (isFinalStatus(status) && status !== TransactionStatus.confirmed) {
      // A user who rejected the transaction needs no error message, only the status.
      const hasRefused = status === TransactionStatus.rejected;
      this.#fail(request.id, hasRefused ? status : (transaction.error?.message ?? status), transaction.error);
      return;
    }
    const isMined = status === TransactionStatus.confirmed;
    const isKnown = request.status === 'bridging' && request.txHash === hash;
    if (!isMined && (isKnown || !isOnItsWay(status))) return;
    // The user may have changed the amount before approving it.
    const { contractAddress } = this.#host.clientConfig.hyperliquid.bridges[request.network ?? 'mainnet'];
    const paid = [txParams, ...(transaction.nestedTransactions ?? [])]
      .map(({ data }) => decodeUsdcTransfer(data))
      .find((transfer) => transfer && isSameAddress(transfer.recipient, contractAddress));
    const amount = paid?.amount ?? request.amount;
    // A payment service may carry the money for minutes before this transaction is sent.
    const isSent = isMined || status === TransactionStatus.submitted;
    const sent = isSent && { status: 'bridging' as const, ...(hash && { txHash: hash }) };
    this.#change(request.id, { transactionId: id, amount, ...sent });
    if (isSent) this.#options.onSent();
  }

  /** Continues with requests that were pending when the app was closed. */
  resume(transactions: readonly TransactionMeta[]): void {
    for (const request of this.#host.state.depositRequests) {
      if (!isInFlight(request) || this.#unrecorded.has(request.id)) continue;
      const transaction = transactions.find(
        ({ id, actionId }) => id === request.transactionId || actionId === request.id,
      );
      if (transaction) this.followTransaction(transaction, transactions);
      // Either nothing was sent, or the record of the transaction was deleted later.
      else if (!request.txHash) this.#fail(request.id, TransactionStatus.dropped);
    }
  }

  /** Completes the requests that the exchange has credited, oldest first. */
  readHistory(accountAddress: string, history: readonly PerpsUserHistoryItem[]): void {
    const { messenger, state } = this.#host;
    // An order cannot be signed while the wallet is locked. Its deposit is completed at the next look after the unlock.
    if (!messenger.call('KeyringController:getState').isUnlocked) return;
    const { depositRequests } = state;
    const { transactions } = messenger.call('TransactionController:getState');
    // Until the transaction is mined, an equal amount in the ledger belongs to another deposit.
    const isUnderWay = ({ transactionId }: PerpsDepositRequest) =>
      transactions.some(({ id, status }) => id === transactionId && status !== TransactionStatus.confirmed);
    // The exchange credits exactly what the account has sent itself.
    const isOwnTransfer = ({ transactionId }: PerpsDepositRequest) =>
      transactions.some(({ id, isIntentComplete }) => id === transactionId && !isIntentComplete);
    const claimed = new Set(depositRequests.map(({ ledgerId }) => ledgerId));
    const entries = history
      .filter(({ type, id }) => type === 'deposit' && !claimed.has(id))
      .sort((one, other) => one.timestamp - other.timestamp);
    const awaited = new Set(
      depositRequests.filter(
        (request) =>
          request.status === 'bridging' &&
          isInFlightOn(request, this.#host.state) &&
          isSameAddress(request.accountAddress, accountAddress) &&
          !isUnderWay(request),
      ),
    );
    let arrived = new BigNumber(0);
    // Equal amounts first: of two deposits on their way, one may be about as large as the other.
    for (const isBrought of [isEqual, isAbout]) {
      for (const request of awaited) {
        if (isBrought === isAbout && isOwnTransfer(request)) continue;
        const place = entries.findIndex(
          ({ amount, timestamp }) =>
            timestamp > (request.ledgerTime ?? request.timestamp) && isBrought(request.amount, amount),
        );
        const [entry] = place === -1 ? [] : entries.splice(place, 1);
        if (!entry) continue;
        awaited.delete(request);
        arrived = arrived.plus(entry.amount);
        void this.#complete(request, entry, arrived.toFixed());
      }
    }
  }

  /** `arrived` includes the deposits that were found just before, since only the last result is shown. */
  async #complete(
    request: PerpsDepositRequest,
    { amount, id: ledgerId }: Pick<PerpsUserHistoryItem, 'amount' | 'id'>,
    arrived: DecimalText,
  ): Promise<void> {
    const { id, accountAddress, network, timestamp, txHash } = request;
    const order = this.#orders.get(id);
    // Deleted first, so that the order is placed only once, whatever happens.
    this.#orders.delete(id);
    const result = { success: true, amount: arrived, ...(txHash && { txHash }) };
    this.#change(id, { status: 'completed', success: true, amount, ledgerId }, result);
    if (!request.order) return;
    let placed: PerpsOrderResult | undefined;
    let error: string | undefined;
    try {
      // If the app ended before this was written, the next start would call the order dropped though it was placed.
      if (order) await this.#host.flush();
      const isWanted =
        isYoungerThan(ORDER_LIFETIME_MS, timestamp) &&
        isSelected(this.#host, accountAddress) &&
        network === getPerpsNetwork(this.#host.state);
      if (order && isWanted) placed = await this.#options.placeOrder(order);
      if (placed?.success === false) error = placed.error ?? PERPS_ERROR_CODES.UNKNOWN_ERROR;
    } catch (thrown) {
      error = ensureError(thrown).message;
    }
    const outcome = placed?.success ? 'placed' : 'dropped';
    const [warning] = placed?.warnings ?? [];
    const filledInPart = order && placed && readFilledPart(order, placed);
    const told: PerpsDepositResult = {
      ...result,
      amount,
      order: outcome,
      ...(error && { error }),
      ...(warning && { warning }),
      ...(filledInPart && { filledInPart }),
    };
    this.#change(id, { order: outcome }, told);
  }

  /** Drops the orders after a switch of account or network. The money still arrives in the perps balance. */
  dropOrders(): void {
    for (const id of [...this.#orders.keys()]) {
      this.#orders.delete(id);
      this.#change(id, { order: 'dropped' });
    }
  }

  #fail(id: string, error: string, transactionError?: TransactionError): void {
    const request = this.#host.state.depositRequests.find((one) => one.id === id);
    if (!request) return;
    this.#orders.delete(id);
    this.#host.update((state) => {
      state.depositRequests = state.depositRequests.filter((one) => one.id !== id);
      state.lastDepositResult = {
        success: false,
        amount: request.amount,
        error,
        ...(transactionError && { transactionError }),
        ...(request.order && { order: 'dropped' }),
      };
      recount(state);
    });
  }

  #change(id: string, changes: Partial<PerpsDepositRequest>, result?: PerpsDepositResult): void {
    if (!this.#host.state.depositRequests.some((request) => request.id === id)) return;
    this.#host.update((state) => {
      change(state, id, changes);
      if (result) state.lastDepositResult = result;
      recount(state);
    });
  }
}

const isEqual = (asked: DecimalText, brought: DecimalText) => new BigNumber(asked).isEqualTo(brought);

/**
 * Whether a payment service may have brought this much for the amount: it takes its fee out of a whole balance, and
 * brings what is left over of a purchase by card.
 */
function isAbout(asked: DecimalText, brought: DecimalText): boolean {
  return new BigNumber(brought).minus(asked).abs().isLessThan(new BigNumber(asked).times(SERVICE_TOLERANCE));
}

/** Throws for amounts that the bridge would lose. */
export function checkDepositAmount(amount: DecimalText): void {
  const hasTooManyDecimals = (amount.split('.')[1]?.length ?? 0) > USDC_DECIMALS;
  if (!isPositiveDecimal(amount) || hasTooManyDecimals) throw perpsError(PERPS_ERROR_CODES.DEPOSIT_AMOUNT_INVALID);
  if (new BigNumber(amount).isLessThan(DEPOSIT_CONSTANTS.MinAmount)) {
    throw perpsError(PERPS_ERROR_CODES.DEPOSIT_AMOUNT_MIN);
  }
}

/** A market order is placed minutes later, so it needs the price that the user saw. */
function checkOrder({ orderType, currentPrice = 0 }: PerpsOrderParams): void {
  if (orderType === 'market' && !(currentPrice > 0)) throw perpsError(PERPS_ERROR_CODES.ORDER_PRICE_POSITIVE);
}

/** Only for market orders, whose other part is cancelled. That of a limit order waits in the book. */
function readFilledPart(
  { orderType, symbol, size }: PerpsOrderParams,
  { filledSize, submittedSize: asked = size }: PerpsOrderResult,
): PerpsDepositResult['filledInPart'] {
  const isPart = orderType === 'market' && filledSize && new BigNumber(filledSize).isLessThan(asked);
  return isPart ? { symbol, filled: filledSize, asked } : undefined;
}

function change(state: PerpsControllerState, id: string, changes: Partial<PerpsDepositRequest>): void {
  const request = state.depositRequests.find((one) => one.id === id);
  if (request) Object.assign(request, changes);
}

function recount(state: PerpsControllerState): void {
  state.depositInProgress = state.depositRequests.some(isInFlight);
}

export function clearPendingDeposits(state: PerpsControllerState): void {
  state.depositRequests = state.depositRequests.filter((request) => !isInFlight(request));
  recount(state);
}
