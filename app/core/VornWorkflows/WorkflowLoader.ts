import { correctedNow } from '@nembra/controller-host';
import {
  isFinalVornStatus,
  isRejectedSession,
  VornApiError,
  VornOrderStatus,
  VornPaymentStatus,
  VornRedemptionStatus,
} from '@nembra/vorn-protocol';
import { appState } from '~/platform/app-state';
import { VornWalletContextChangedError } from '~/util/vorn/transactions';
import { readVornWorkflows } from './loadWork';
import { type VornWorkflowAction, type VornWorkflowState, VornWorkflowTimeoutError } from './types';
import { NO_ERROR, NO_MESSAGES, WorkflowFrame } from './WorkflowFrame';

const LOAD_TIMEOUT_MS = 45_000;
const POLL_MS = 5_000;
const SLOW_POLL_MS = 15_000;
const WALLET_DATA_UNAVAILABLE = 'VORN wallet data are unavailable';
const LONGEST_TIMER_MS = 2 ** 31 - 1;

export type LoadOptions = {
  /** The user has requested this load, and the present data stays on the screen. */
  isRefreshing?: boolean;
  /** The load shows neither a spinner nor its failure. */
  isSilent?: boolean;
  /** The action that this load belongs to and ends with. */
  actionId?: number;
};

type Load = { sequence: number; actionId?: number; promise: Promise<void> };

export const isVornAppForeground = (): boolean => appState.current() === 'active';

/** Loads the stored workflows, and polls while one of them is in progress. */
export class WorkflowLoader extends WorkflowFrame {
  /** True from the first payment of an order until the outcome of the last one is known. */
  orderPaymentGuard = false;
  redemptionPaymentInFlight = false;
  /**
   * True if the back end has rejected the wallet's session. No more requests are made until the user refreshes or
   * signs in.
   */
  #isBlocked = false;
  #load: Load | undefined;
  #poll: { key: string; timer: ReturnType<typeof setTimeout> } | undefined;

  override subscribe(listener: () => void): () => void {
    const unsubscribe = super.subscribe(listener);
    this.#updatePoll();
    return () => {
      unsubscribe();
      this.#updatePoll();
    };
  }

  override setState(change: Partial<VornWorkflowState>): void {
    super.setState(change);
    this.#updatePoll();
  }

  /** Never fails: errors are stored in the state. */
  refresh = (): Promise<void> => {
    this.#isBlocked = false;
    return this.loadWorkflows({ isRefreshing: this.state.isLoaded });
  };

  /** Refreshes without a spinner, for a screen that comes back or a wallet that has signed in. */
  lookAgain = (): Promise<void> => {
    this.#isBlocked = false;
    return this.loadWorkflows({ isSilent: this.state.isLoaded });
  };

  /** No requests are made while the user cannot see the result. */
  isPaused = (): boolean => !isVornAppForeground() || !this.isCurrent();

  /** For actions that need to know first what is already in progress. */
  async requireLoaded(): Promise<void> {
    if (!this.state.isLoaded) await this.loadWorkflows({ isSilent: true, actionId: this.currentActionId });
    this.assertWorkflowContext();
    if (!this.state.isLoaded) throw new VornApiError(WALLET_DATA_UNAVAILABLE);
  }

  loadWorkflows({ isRefreshing = false, isSilent = false, actionId }: LoadOptions = {}): Promise<void> {
    if (this.currentActionId !== actionId) return Promise.resolve();
    const running = this.#load;
    if (running?.sequence === this.loadSequence && running.actionId === actionId) return running.promise;
    const sequence = ++this.loadSequence;
    if (this.#isBlocked || !this.isCurrent()) return Promise.resolve();

    const assertLoadCurrent = () => {
      const isStale = sequence !== this.loadSequence || this.currentActionId !== actionId;
      if (isStale || !this.isCurrent()) throw new VornWalletContextChangedError();
    };
    if (!isSilent) this.setState({ ...NO_MESSAGES, isLoading: !isRefreshing, isRefreshing });
    else if (isRefreshing) this.setState({ isRefreshing });
    const timer = setTimeout(() => this.#giveUpLoading(sequence, isSilent), LOAD_TIMEOUT_MS);
    const promise = this.#read(assertLoadCurrent, sequence, isSilent).finally(() => {
      clearTimeout(timer);
      if (this.#load?.sequence === sequence) this.#load = undefined;
    });
    this.#load = { sequence, actionId, promise };
    return promise;
  }

  protected override isPaymentInFlight(action: VornWorkflowAction): boolean {
    if (action === 'pay-redemption') return this.redemptionPaymentInFlight;
    return this.orderPaymentGuard && (action === 'pay-order' || action === 'resume-order');
  }

  async #read(assertLoadCurrent: () => void, sequence: number, isSilent: boolean): Promise<void> {
    const done = { isLoading: false, isRefreshing: false };
    try {
      const inFlight = { order: this.orderPaymentGuard, redemption: this.redemptionPaymentInFlight };
      const read = await readVornWorkflows(this, inFlight, assertLoadCurrent);
      assertLoadCurrent();
      const isMended = this.state.errorSource === 'load';
      const isOld = !read.positions && !read.points;
      this.setState({ ...read, ...done, ...(isMended && NO_ERROR), isLoaded: true, isOld });
    } catch (failure) {
      if (sequence !== this.loadSequence) return;
      const isContextChange = failure instanceof VornWalletContextChangedError;
      const isRejected = isRejectedSession(failure);
      if (isRejected) this.#isBlocked = true;
      const isShown = !isContextChange && (!isSilent || isRejected);
      const error = failure instanceof Error ? failure : new Error(String(failure));
      this.setState({
        ...done,
        ...(!isContextChange && { isOld: true }),
        ...(isShown && { error, errorSource: 'load', errorAction: undefined, errorScope: undefined }),
      });
    }
  }

  #giveUpLoading(sequence: number, isSilent: boolean): void {
    if (sequence !== this.loadSequence) return;
    this.loadSequence++;
    const error = new VornWorkflowTimeoutError();
    this.setState({
      isLoading: false,
      isRefreshing: false,
      ...(!isSilent && { error, errorSource: 'load', errorAction: undefined, errorScope: undefined }),
    });
  }

  /** Polls while a screen is subscribed and there is something to wait for. */
  #updatePoll(): void {
    const delayMs = this.isWatched && !this.#isBlocked ? getNextLookMs(this.state) : undefined;
    const key = String(delayMs === undefined || delayMs > SLOW_POLL_MS ? getWaitingUntil(this.state) : delayMs);
    if (delayMs !== undefined && this.#poll?.key === key) return;
    clearTimeout(this.#poll?.timer);
    this.#poll = undefined;
    if (delayMs === undefined) return;
    this.#poll = { key, timer: setTimeout(() => this.#look(), Math.min(delayMs, LONGEST_TIMER_MS)) };
  }

  async #look(): Promise<void> {
    const poll = this.#poll;
    if (!this.isPaused() && this.currentActionId === undefined) {
      const sequence = this.loadSequence;
      await this.loadWorkflows({ isSilent: true });
      // This call only joined an earlier load, whose answer may miss the latest changes, so it loads once more.
      const hasJoined = sequence === this.loadSequence;
      if (hasJoined && this.currentActionId === undefined && this.#poll === poll) {
        await this.loadWorkflows({ isSilent: true });
      }
    }
    if (this.#poll !== poll) return;
    this.#poll = undefined;
    this.#updatePoll();
  }
}

/** Returns the delay until the next poll. Undefined if only the user can continue. */
function getNextLookMs(state: VornWorkflowState): number | undefined {
  if (state.redemption?.status === VornRedemptionStatus.PayoutConfirmed) return SLOW_POLL_MS;
  if (isWorkUnderWay(state)) return POLL_MS;
  const until = getWaitingUntil(state);
  return until === undefined ? undefined : Math.max(until - correctedNow(), 0) + POLL_MS;
}

/** Returns when the open order or redemption expires. Until then an unpaid one is not polled. */
function getWaitingUntil({ order, redemption }: VornWorkflowState): number | undefined {
  const ends = [order, redemption].flatMap((record) =>
    record && !isFinalVornStatus(record.status) ? [Date.parse(record.expiresAt)] : [],
  );
  return ends.length > 0 ? Math.min(...ends) : undefined;
}

function isWorkUnderWay(state: VornWorkflowState): boolean {
  const { order, release, claim, redemption } = state;
  const isOpen = (record: { status: string } | undefined) => record !== undefined && !isFinalVornStatus(record.status);
  const isOrderMoving =
    order?.status !== VornOrderStatus.WaitingPayment ||
    state.hasPendingOrderTransaction ||
    order.paymentTxHash !== undefined ||
    order.paymentStatus === VornPaymentStatus.Partial ||
    order.paymentLegs.some(({ txHash }) => txHash);
  const isRedemptionMoving =
    redemption?.status !== VornRedemptionStatus.WaitingVorn ||
    state.hasPendingRedemptionTransaction ||
    Boolean(redemption.depositTxHash ?? redemption.payoutTxHash ?? redemption.refundTxHash);
  return (
    state.hasArchivedPendingOrderTransaction ||
    state.hasPendingRedemptionTransaction ||
    (isOpen(order) && isOrderMoving) ||
    isOpen(release) ||
    isOpen(claim) ||
    (isOpen(redemption) && isRedemptionMoving)
  );
}
