import { correctedNow, withTimeLimit } from '@nembra/controller-host';
import {
  type AwaitedMoney,
  type BalanceNote,
  noteBalance,
  readMovements,
  sumArrivals,
} from '@nembra/network-controller';
import { formatChainIdToHex, type Hex, isSameAddress, toTokenMinimalUnit } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { PERPS_ERROR_CODES } from '../constants/errorCodes';
import { PERPS_EVENT_PROPERTY, PERPS_EVENT_VALUE, PerpsAnalyticsEvent } from '../constants/eventNames';
import { USDC_DECIMALS, USDC_SYMBOL, WITHDRAWAL_CONSTANTS } from '../constants/hyperLiquidConfig';
import type { WithdrawalBook } from '../services/AccountService';
import type { PerpsUserHistoryItem, PerpsWithdrawParams, PerpsWithdrawResult } from '../types/records';
import { perpsError } from '../utils/errors';
import { generatePerpsId } from '../utils/generatePerpsId';
import { getSelectedAddress, type PerpsHost } from './host';
import {
  getPerpsNetwork,
  isInFlight,
  isInFlightOn,
  type PerpsControllerState,
  type PerpsMoneyRequestStatus,
  type PerpsWithdrawalRequest,
} from './state';

/** A signed withdrawal that has not reached the exchange after this time counts as lost. */
const LOST_AFTER_MS = 120_000;
const NOTE_LIMIT_MS = 3_000;
/**
 * The exchange pays out within minutes. If the user has spent the money since, the balance no longer shows its arrival,
 * and the withdrawal must not stay pending forever.
 */
const AWAITED_FOR_MS = 60 * 60_000;

type HistoryEntry = { txHash: string; timestamp: number; amount: string };

/** Records withdrawals and follows them. It never sends one. */
export class Withdrawals implements WithdrawalBook {
  readonly #host: PerpsHost;
  readonly #onOpened: () => void;
  /** Requests whose answer is still outstanding. */
  readonly #unanswered = new Set<string>();

  constructor(host: PerpsHost, onOpened: () => void) {
    this.#host = host;
    this.#onOpened = onOpened;
  }

  async open({ amount }: PerpsWithdrawParams): Promise<string> {
    const { state, update, flush } = this.#host;
    const accountAddress = getSelectedAddress(this.#host);
    if (!accountAddress) throw perpsError(PERPS_ERROR_CODES.NO_ACCOUNT_SELECTED);
    // The same withdrawal may already be pending. The ledger will show it soon.
    const isDoubtful = this.#getRequestsOf(accountAddress).some(
      (request) => request.status === 'pending' && new BigNumber(request.amount).isEqualTo(amount),
    );
    if (isDoubtful) throw perpsError(PERPS_ERROR_CODES.WITHDRAW_OUTCOME_UNKNOWN);
    const request: PerpsWithdrawalRequest = {
      id: generatePerpsId('withdrawal'),
      timestamp: Date.now(),
      amount,
      asset: USDC_SYMBOL,
      accountAddress,
      network: getPerpsNetwork(state),
      status: 'pending',
      success: false,
      openedAt: correctedNow(),
    };
    this.#unanswered.add(request.id);
    update((draft) => {
      draft.withdrawalRequests.push(request);
      recount(draft);
    });
    const note = await this.#noteBalance(request);
    update((draft) => {
      const opened = draft.withdrawalRequests.find(({ id }) => id === request.id);
      if (opened && note) opened.note = note;
    });
    try {
      await flush();
    } catch (error) {
      this.#unanswered.delete(request.id);
      this.updateWithdrawalStatus(request.id, 'failed');
      throw error;
    }
    return request.id;
  }

  settle(id: string, result: PerpsWithdrawResult): void {
    this.#unanswered.delete(id);
    // The wallet was reset or the queue cleared in the meantime.
    if (!this.#host.state.withdrawalRequests.some((request) => request.id === id)) return;
    const { success, withdrawalId, txHash, error } = result;
    this.#host.update((state) => {
      state.lastWithdrawResult = result;
      state.lastUpdateTimestamp = Date.now();
      state.lastError = success ? null : (error ?? PERPS_ERROR_CODES.UNKNOWN_ERROR);
      const request = state.withdrawalRequests.find((one) => one.id === id);
      if (request && withdrawalId) request.withdrawalId = withdrawalId;
    });
    if (success) this.updateWithdrawalStatus(id, 'bridging', txHash);
    // A withdrawal that may have been sent stays until the history shows what happened.
    else if (error !== PERPS_ERROR_CODES.WITHDRAW_OUTCOME_UNKNOWN) this.updateWithdrawalStatus(id, 'failed');
    this.#onOpened();
  }

  updateWithdrawalStatus(id: string, status: PerpsMoneyRequestStatus, txHash?: string): void {
    const known = this.#host.state.withdrawalRequests.find((request) => request.id === id);
    if (!known) return;
    this.#host.update((state) => {
      if (status === 'failed') {
        state.withdrawalRequests = state.withdrawalRequests.filter((request) => request.id !== id);
      } else {
        const changes = { status, success: status === 'completed', ...(txHash && { txHash }) };
        const request = state.withdrawalRequests.find((one) => one.id === id);
        if (request) Object.assign(request, changes);
      }
      recount(state);
      resetProgress(state);
    });
    const { COMPLETED, FAILED } = PERPS_EVENT_VALUE.STATUS;
    if (known.amount && known.status !== status && (status === 'completed' || status === 'failed')) {
      this.#track(status === 'completed' ? COMPLETED : FAILED, known.amount);
    }
    const data = { withdrawalId: id, status, txHash };
    this.#host.infrastructure.debugLogger.log('PerpsController: Updated withdrawal status', data);
  }

  completeWithdrawalFromHistory(id: string, { txHash, timestamp, amount }: HistoryEntry): void {
    if (!this.#host.state.withdrawalRequests.some((request) => request.id === id)) return;
    this.#host.update((state) => {
      state.withdrawalRequests = state.withdrawalRequests.filter((request) => request.id !== id);
      state.lastCompletedWithdrawalTimestamp = timestamp;
      state.lastCompletedWithdrawalTxHashes.push(txHash);
      recount(state);
      if (!state.withdrawInProgress) resetProgress(state);
      state.lastUpdateTimestamp = Date.now();
    });
    const data = { withdrawalRequestId: id, txHash, amount };
    const text = 'PerpsController: Completed withdrawal from transaction history (FIFO)';
    this.#host.infrastructure.debugLogger.log(text, data);
    this.#track(PERPS_EVENT_VALUE.STATUS.COMPLETED, amount);
  }

  updateWithdrawalProgress(progress: number, activeWithdrawalId: string): void {
    this.#host.update((state) => {
      state.withdrawalProgress = { progress, lastUpdated: Date.now(), activeWithdrawalId };
    });
  }

  /** Pending requests on the selected network. */
  #getRequestsOf(address: string): PerpsWithdrawalRequest[] {
    const { state } = this.#host;
    return state.withdrawalRequests.filter(
      (request) => isInFlightOn(request, state) && isSameAddress(request.accountAddress ?? '', address),
    );
  }

  /** Completes requests found in the account's history, oldest first, and fails those that were never sent. */
  readHistory(accountAddress: string, history: readonly PerpsUserHistoryItem[]): void {
    const claimed = new Set(this.#host.state.lastCompletedWithdrawalTxHashes);
    const entries = history
      .filter(({ type }) => type === 'withdrawal')
      .sort((one, other) => one.timestamp - other.timestamp);
    const requests = this.#getRequestsOf(accountAddress);
    // A signed id identifies one request; an amount may match several.
    const certainFirst = [...requests].sort((one, other) => Number(!one.withdrawalId) - Number(!other.withdrawalId));
    for (const request of certainFirst) {
      // The entry may belong to a request whose id is still outstanding.
      if (!request.withdrawalId && this.#unanswered.size > 0) continue;
      const entry = entries.find((one) =>
        request.withdrawalId
          ? request.withdrawalId === one.withdrawalId
          : !claimed.has(one.txHash) && mayBelongTo(request, one),
      );
      if (entry) {
        claimed.add(entry.txHash);
        void this.#awaitArrival(request, entry);
      } else if (request.status === 'pending' && request.timestamp > Date.now()) {
        // The clock was set back. The time in which the exchange may still list it begins again.
        this.#host.update((state) => {
          const draft = state.withdrawalRequests.find(({ id }) => id === request.id);
          if (draft) draft.timestamp = Date.now();
        });
      } else if (request.status === 'pending' && Date.now() - request.timestamp > LOST_AFTER_MS) {
        this.#host.update((state) => {
          state.lastWithdrawResult = { success: false, error: PERPS_ERROR_CODES.WITHDRAW_LOST };
        });
        this.updateWithdrawalStatus(request.id, 'failed');
      }
    }
  }

  /** The ledger shows that money left the exchange; only the chain shows that it has arrived. */
  async #awaitArrival(request: PerpsWithdrawalRequest, entry: HistoryEntry): Promise<void> {
    const { id, note } = request;
    if (note) {
      const awaited = toTokenMinimalUnit(entry.amount, USDC_DECIMALS);
      if (!(await this.#claimArrival(request, note, awaited).catch(() => false))) {
        if (correctedNow() - entry.timestamp < AWAITED_FOR_MS) return;
        this.#host.update((state) => {
          delete state.withdrawalRequests.find((one) => one.id === id)?.note;
        });
        return;
      }
    }
    this.completeWithdrawalFromHistory(id, entry);
  }

  async #noteBalance(request: PerpsWithdrawalRequest): Promise<BalanceNote | undefined> {
    try {
      return await withTimeLimit(noteBalance(this.#moneyOf(request)), NOTE_LIMIT_MS, () => undefined);
    } catch {
      return undefined;
    }
  }

  /**
   * Whether the money has arrived on chain. Each transfer counts for one withdrawal, so that a larger one does not
   * complete others.
   */
  async #claimArrival(request: PerpsWithdrawalRequest, note: BalanceNote, awaited: bigint): Promise<boolean> {
    const money = this.#moneyOf(request);
    const received = await readMovements(money, note.block).catch(() => undefined);
    const siblings = this.#getRequestsOf(money.account);
    if (!received) {
      // A node without log search only gives the balance, which must have grown by all pending withdrawals.
      const all = siblings.reduce((sum, { amount }) => sum + toTokenMinimalUnit(amount, USDC_DECIMALS), 0n);
      return (await sumArrivals({ ...money, note })) >= (siblings.length > 1 ? all : awaited);
    }
    const { othersArrivals = [] } = siblings.find(({ id }) => id === request.id) ?? {};
    const arrival = received.find(({ amount, id }) => amount === awaited && !othersArrivals.includes(id));
    if (!arrival) return false;
    this.#host.update((state) => {
      for (const other of state.withdrawalRequests.filter(({ id, note }) => id !== request.id && note)) {
        other.othersArrivals = [...(other.othersArrivals ?? []), arrival.id];
      }
    });
    return true;
  }

  /** Throws when the wallet lacks the network on which the exchange pays out. */
  #moneyOf({ accountAddress, network = 'mainnet' }: PerpsWithdrawalRequest): AwaitedMoney {
    const { clientConfig, messenger } = this.#host;
    const { chainId, tokenAddress } = clientConfig.hyperliquid.bridges[network];
    const hexChainId = formatChainIdToHex(chainId);
    const networkClientId = messenger.call('NetworkController:findNetworkClientIdByChainId', hexChainId);
    const { provider } = messenger.call('NetworkController:getNetworkClientById', networkClientId);
    return { provider, account: accountAddress as Hex, token: tokenAddress };
  }

  #track(status: string, amount: string): void {
    this.#host.infrastructure.metrics.trackPerpsEvent(PerpsAnalyticsEvent.WithdrawalTransaction, {
      [PERPS_EVENT_PROPERTY.STATUS]: status,
      [PERPS_EVENT_PROPERTY.WITHDRAWAL_AMOUNT]: Number.parseFloat(amount),
    });
  }
}

/**
 * Matches a request whose answer never came because the app was closed. It may have been signed long after it was made.
 */
function mayBelongTo(request: PerpsWithdrawalRequest, entry: PerpsUserHistoryItem): boolean {
  // The id is the time of the signature.
  const signedAt = Number(entry.withdrawalId ?? entry.timestamp);
  // The ledger lists either the requested amount or the amount after the fee.
  const arriving = new BigNumber(request.amount).minus(WITHDRAWAL_CONSTANTS.DefaultFeeAmount);
  const isAmount = arriving.isEqualTo(entry.amount) || new BigNumber(request.amount).isEqualTo(entry.amount);
  return isAmount && signedAt >= (request.openedAt ?? request.timestamp);
}

function recount(state: PerpsControllerState): void {
  state.withdrawInProgress = state.withdrawalRequests.some(isInFlight);
}

function resetProgress(state: PerpsControllerState): void {
  state.withdrawalProgress = { progress: 0, lastUpdated: Date.now(), activeWithdrawalId: null };
}

export function clearPendingWithdrawals(state: PerpsControllerState): void {
  state.withdrawalRequests = state.withdrawalRequests.filter((request) => !isInFlight(request));
  recount(state);
  resetProgress(state);
}
