import type { VornWalletSession } from '@nembra/vorn-protocol';
import { withRestoredVornSession } from '~/util/vorn';
import { VornTransactionPendingError, VornWalletContextChangedError } from '~/util/vorn/transactions';
import {
  type VornWorkflowAction,
  type VornWorkflowContext,
  type VornWorkflowScope,
  type VornWorkflowState,
  VornWorkflowTimeoutError,
} from './types';

const ACTION_TIMEOUT_MS = 60_000;

const SCOPE_BY_ACTION: Partial<Record<VornWorkflowAction, VornWorkflowScope>> = {
  'release-position': 'release',
  'quote-claim': 'claim',
  'confirm-claim': 'claim',
  'quote-redemption': 'redemption',
  'pay-redemption': 'redemption',
};

export const getWorkflowScope = (action: VornWorkflowAction): VornWorkflowScope => SCOPE_BY_ACTION[action] ?? 'order';

const INITIAL_VORN_WORKFLOW_STATE: VornWorkflowState = Object.freeze({
  isLoading: false,
  isRefreshing: false,
  isLoaded: false,
  isOld: false,
  hasPendingOrderTransaction: false,
  orderPayments: {},
  hasArchivedPendingOrderTransaction: false,
  paymentsToReview: [],
  hasPendingRedemptionTransaction: false,
});

export const NO_ERROR = { error: undefined, errorAction: undefined, errorSource: undefined, errorScope: undefined };
const NO_NOTICE = { notice: undefined, noticeScope: undefined };
export const NO_MESSAGES = { ...NO_ERROR, ...NO_NOTICE };

/** Whether the wallet still exists in the running Engine, and whether it is unlocked and selected. */
export type WalletWatch = { isThere(): boolean; isSelected(): boolean };

type CurrentAction = {
  id: number;
  action: VornWorkflowAction;
  scope?: VornWorkflowScope;
  timer?: ReturnType<typeof setTimeout>;
};

/** The state of one wallet's workflows. Only one action runs at a time. */
export class WorkflowFrame {
  #context: VornWorkflowContext;
  readonly #wallet: WalletWatch;
  readonly #listeners = new Set<() => void>();
  #state = INITIAL_VORN_WORKFLOW_STATE;
  #current: CurrentAction | undefined;
  #actionCount = 0;
  /** Payments that continue although their screen was released after a minute. Their outcome is still shown. */
  readonly #released = new Map<number, VornWorkflowAction>();
  /** Increases with each load and each action. A load with an older number no longer writes to the state. */
  loadSequence = 0;

  constructor(context: VornWorkflowContext, wallet: WalletWatch) {
    this.#context = context;
    this.#wallet = wallet;
  }

  get state(): VornWorkflowState {
    return this.#state;
  }

  get context(): VornWorkflowContext {
    return this.#context;
  }

  /** Updates prices and switches. The wallet, the chain and the network stay the same. */
  updateConfig(config: VornWorkflowContext['config']): void {
    this.#context = { ...this.#context, config };
  }

  get currentActionId(): number | undefined {
    return this.#current?.id;
  }

  /** Whether any screen is subscribed. */
  get isWatched(): boolean {
    return this.#listeners.size > 0;
  }

  subscribe(listener: () => void): () => void {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  }

  setState(change: Partial<VornWorkflowState>): void {
    const isChange = Object.entries(change).some(([name, value]) => this.#state[name as keyof typeof change] !== value);
    if (!isChange) return;
    this.#state = { ...this.#state, ...change };
    for (const listener of this.#listeners) listener();
  }

  /** Whether this wallet is unlocked and selected. */
  isCurrent(): boolean {
    return this.#wallet.isThere() && this.#wallet.isSelected();
  }

  /**
   * Call this before a payment's data is stored. That is allowed while the wallet is locked, but not after it was
   * erased.
   */
  assertWalletIsThere = (): void => {
    if (!this.#wallet.isThere()) throw new VornWalletContextChangedError();
  };

  assertWorkflowContext = (): void => {
    if (!this.isCurrent()) throw new VornWalletContextChangedError();
  };

  /** Calls the back end with the wallet's session. */
  async withWorkflowSession<Result>(call: (session: VornWalletSession) => Promise<Result>): Promise<Result> {
    this.assertWorkflowContext();
    const { wallet, config } = this.#context;
    const result = await withRestoredVornSession(wallet, config.chainId, call);
    this.assertWorkflowContext();
    return result;
  }

  /** Returns the id of the new action, or undefined while another one runs. */
  beginWorkflowAction(action: VornWorkflowAction, scope?: VornWorkflowScope): number | undefined {
    if (this.#current) return undefined;
    this.loadSequence++;
    const id = ++this.#actionCount;
    this.#current = { id, action, scope };
    this.#startTimer(this.#current);
    this.setState({
      action,
      isLoading: false,
      isRefreshing: false,
      ...(this.#concerns(this.state.errorScope, scope) && NO_ERROR),
      ...(this.#concerns(this.state.noticeScope, scope) && NO_NOTICE),
    });
    return id;
  }

  finishWorkflowAction(
    id: number,
    { failure, notice, scope }: { failure?: unknown; notice?: string; scope?: VornWorkflowScope } = {},
  ): void {
    const action = this.#endAction(id);
    if (!action) return;
    if (failure instanceof VornWalletContextChangedError || !this.isCurrent()) return;

    const ownScope = scope ?? getWorkflowScope(action);
    const isPending = failure instanceof VornTransactionPendingError;
    if (failure !== undefined && !isPending) {
      const error = failure instanceof Error ? failure : new Error(String(failure));
      this.setState({ error, errorAction: action, errorSource: 'action', errorScope: ownScope });
    } else if (this.#concerns(this.state.errorScope, scope)) {
      this.setState(NO_ERROR);
    }
    if (!this.#concerns(this.state.noticeScope, scope)) return;
    const shown = isPending ? describePending(failure) : notice;
    this.setState({ notice: shown, noticeScope: shown ? ownScope : undefined });
  }

  /** Runs `work` as an action, and does nothing while another one runs. The result of `work` is shown as a notice. */
  async runAction(
    action: VornWorkflowAction,
    scope: VornWorkflowScope | undefined,
    work: (assertCurrent: () => void) => Promise<string | undefined>,
  ): Promise<{ failure?: unknown }> {
    const id = this.beginWorkflowAction(action, scope);
    if (id === undefined) return {};
    const assertCurrent = () => {
      this.assertWorkflowContext();
      // The action took too long and its screen was released. The user has not been asked anything yet, so it must not
      // continue.
      if (this.#released.has(id)) throw new VornWorkflowTimeoutError();
      if (this.#current?.id !== id) throw new VornWalletContextChangedError();
    };
    try {
      this.assertWorkflowContext();
      const notice = await work(assertCurrent);
      this.finishWorkflowAction(id, { notice, scope });
      return {};
    } catch (failure) {
      this.finishWorkflowAction(id, { failure, scope });
      return { failure };
    }
  }

  /**
   * Waits for a signature, which can take long on a hardware wallet. The action's time limit of one minute starts
   * again afterwards.
   */
  async waitForSignature<Signature>(signing: Promise<Signature>): Promise<Signature> {
    const current = this.#current;
    clearTimeout(current?.timer);
    try {
      return await signing;
    } finally {
      if (current && this.#current === current) this.#startTimer(current);
    }
  }

  /**
   * Whether the action is a payment whose confirmation the user may still be reading. Such an action has no time
   * limit.
   */
  protected isPaymentInFlight(_action: VornWorkflowAction): boolean {
    return false;
  }

  #endAction(id: number): VornWorkflowAction | undefined {
    const released = this.#released.get(id);
    this.#released.delete(id);
    if (this.#current?.id !== id) return this.#current ? undefined : released;
    const { action, timer } = this.#current;
    clearTimeout(timer);
    this.#current = undefined;
    this.setState({ action: undefined });
    return action;
  }

  #startTimer(current: CurrentAction): void {
    current.timer = setTimeout(() => this.#giveUpWaiting(current), ACTION_TIMEOUT_MS);
  }

  #giveUpWaiting({ id, action, scope }: CurrentAction): void {
    if (this.#current?.id !== id) return;
    this.#current = undefined;
    const released = { action: undefined, isLoading: false, isRefreshing: false };
    if (this.isPaymentInFlight(action)) {
      this.#released.set(id, action);
      const isRedemption = action === 'pay-redemption';
      this.setState({ ...released, ...NO_ERROR, ...(isRedemption && { hasPendingRedemptionTransaction: true }) });
      return;
    }
    this.loadSequence++;
    this.setState({
      ...released,
      error: new VornWorkflowTimeoutError(),
      errorAction: action,
      errorSource: 'action',
      errorScope: scope ?? getWorkflowScope(action),
      ...(this.#concerns(this.state.noticeScope, scope) && NO_NOTICE),
    });
  }

  /** Whether a message belongs to the given part of the screen. Other parts keep their messages. */
  #concerns(shownScope: VornWorkflowScope | undefined, scope: VornWorkflowScope | undefined): boolean {
    return !scope || !shownScope || shownScope === scope;
  }
}

const describePending = ({ transactionHash }: VornTransactionPendingError): string =>
  transactionHash ? 'Transaction submitted and awaiting confirmation' : 'Waiting for wallet confirmation';
