/*
 * Passes requests to the user and the answers back to the requesters. `add` puts the request into
 * the state and the functions that settle its promise into `#requesters`, under the same id.
 * `acceptRequest` and `rejectRequest` take that entry out before anything else, so a second answer
 * fails. A requester that expects a result receives callbacks with its answer, and the request can
 * stay in the state until one of them is called. Flows are kept in a list of their own, while
 * success and error results are themselves requests with the origin `ORIGIN_NEMBRA`.
 */
import { BaseController, type Messenger } from '@nembra/controller-host';
import { type ApprovalRequest, ApprovalType, type Json, ORIGIN_NEMBRA, rpcErrors } from '@nembra/primitives';
import type {
  AcceptOptions,
  AcceptResult,
  AddApprovalOptions,
  AddResult,
  ApprovalControllerActions,
  ApprovalControllerEvents,
  ApprovalControllerMethods,
  ApprovalControllerState,
  ResultOptions,
} from './types';

export type ApprovalControllerMessenger = Messenger<
  'ApprovalController',
  ApprovalControllerActions,
  ApprovalControllerEvents
>;

export type ApprovalControllerOptions = {
  messenger: ApprovalControllerMessenger;
  state?: Partial<ApprovalControllerState>;
  /** Called for a request or a flow that is to be shown. */
  showApprovalRequest?: () => void;
  /** Called with each request before it is shown. Throws to refuse it. */
  guardRequest?: (request: ApprovalRequest, answer: Promise<unknown>) => void;
  /** Types with any number of open requests. Of all other types, a page can have one at a time. */
  typesExcludedFromRateLimiting?: readonly string[];
};

export const getDefaultApprovalControllerState = (): ApprovalControllerState => ({
  pendingApprovals: {},
  approvalFlows: [],
});

// Requests aren't stored: their requesters end with the app.
const flags = { persist: false, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true };
const metadata = { pendingApprovals: flags, approvalFlows: flags };

type Requester = { resolve(answer: unknown): void; reject(error: unknown): void };

/** Holds all requests that wait for the user's answer. */
export class ApprovalController
  extends BaseController<'ApprovalController', ApprovalControllerState, ApprovalControllerMessenger>
  implements ApprovalControllerMethods
{
  /**
   * By request id. An accepted request that stays visible until its result has no entry here any
   * more, though it is still in the state.
   */
  readonly #requesters = new Map<string, Requester>();
  readonly #showApprovalRequest: () => void;
  readonly #guardRequest: NonNullable<ApprovalControllerOptions['guardRequest']>;
  readonly #typesExcludedFromRateLimiting: readonly string[];

  constructor({
    messenger,
    state,
    showApprovalRequest = () => undefined,
    guardRequest = () => undefined,
    typesExcludedFromRateLimiting = [],
  }: ApprovalControllerOptions) {
    super({
      name: 'ApprovalController',
      metadata,
      messenger,
      state: { ...getDefaultApprovalControllerState(), ...state },
    });
    this.#showApprovalRequest = showApprovalRequest;
    this.#guardRequest = guardRequest;
    this.#typesExcludedFromRateLimiting = typesExcludedFromRateLimiting;
    // `add` and `clearRequests` are not in this list, so they are called on the instance only.
    messenger.registerMethodActionHandlers(this, [
      'addRequest',
      'acceptRequest',
      'rejectRequest',
      'hasRequest',
      'updateRequestState',
      'startFlow',
      'endFlow',
      'setFlowLoadingText',
      'showSuccess',
      'showError',
    ]);
  }

  async addRequest(request: AddApprovalOptions, shouldShowRequest: boolean): Promise<unknown> {
    // `add` has no `await`, so an accepted request is already in the state when the callback below
    // runs.
    const answer = this.add(request);
    if (shouldShowRequest) this.#showApprovalRequest();
    return answer;
  }

  /** Adds a request. Resolves with the value of the acceptance, or rejects with the error of the rejection. */
  async add({
    id = crypto.randomUUID(),
    origin,
    type,
    requestData,
    requestState,
    expectsResult = false,
  }: AddApprovalOptions): Promise<unknown> {
    if (!id || !origin || !type) throw rpcErrors.internal('An approval request needs an id, an origin and a type');
    // A second request with the same id would replace the first requester, whose promise could
    // then never settle.
    if (this.hasRequest({ id })) throw rpcErrors.internal(`Approval request with id '${id}' already exists`);
    // An open `personal_sign` from one page blocks another from the same page, but not one from a
    // different origin or of a different type. The check reads the state, so an accepted request
    // that stays until its result still counts.
    const isLimited = origin !== ORIGIN_NEMBRA && !this.#typesExcludedFromRateLimiting.includes(type);
    if (isLimited && this.hasRequest({ origin, type })) {
      throw rpcErrors.resourceUnavailable(
        `Request of type '${type}' already pending for origin ${origin}. Please wait.`,
      );
    }
    const request: ApprovalRequest = {
      id,
      origin,
      type,
      requestData: requestData ?? null,
      requestState: requestState ?? null,
      expectsResult,
    };
    // The promise runs its function at once, so `requester` is set before its first use; the `!`
    // only tells the type checker so.
    let requester!: Requester;
    const answer = new Promise<unknown>((resolve, reject) => {
      requester = { resolve, reject };
    });
    // Runs before anything is stored, so a refusal by throwing leaves no trace in the map or the
    // state. The guard can use `answer` to learn when the request is settled.
    this.#guardRequest(request, answer);
    // Stored before the state changes, so that whoever reacts to the new state by answering finds
    // the requester.
    this.#requesters.set(id, requester);
    this.update((state) => {
      state.pendingApprovals = { ...state.pendingApprovals, [id]: request };
    });
    return answer;
  }

  async acceptRequest(
    id: string,
    value?: unknown,
    { waitForResult = false, deleteAfterResult = false }: AcceptOptions = {},
  ): Promise<AcceptResult> {
    const { resolve } = this.#takeRequester(id);
    if (!this.state.pendingApprovals[id]?.expectsResult) {
      this.#delete(id);
      resolve(value);
      return {};
    }
    // Without `deleteAfterResult` the request disappears now, and the later `#delete` finds
    // nothing to do.
    if (!deleteAfterResult) this.#delete(id);
    // The requester receives the value and two callbacks. `success('0xhash')` resolves this
    // promise with `{ value: '0xhash' }` and `error` rejects it; the first call decides and later
    // ones have no effect. Either way the request is then removed.
    const result = new Promise<AcceptResult>((succeed, fail) => {
      const answer: AddResult = {
        value,
        resultCallbacks: { success: (resultValue) => succeed({ value: resultValue }), error: fail },
      };
      resolve(answer);
    }).finally(() => this.#delete(id));
    if (waitForResult) return result;
    // The requester reports its own failure, and no caller awaits this promise.
    result.catch(() => undefined);
    return {};
  }

  rejectRequest(id: string, error: unknown): void {
    const { reject } = this.#takeRequester(id);
    this.#delete(id);
    reject(error);
  }

  /** Rejects all open requests and ends all flows. */
  clearRequests(error: unknown): void {
    // Copied before the map is cleared. The state is emptied before the rejections, so a requester
    // that continues no longer finds its old request there. An accepted request that awaits its
    // result has no requester left and just disappears; its callbacks still settle the acceptance.
    const requesters = [...this.#requesters.values()];
    this.#requesters.clear();
    this.update(getDefaultApprovalControllerState);
    for (const { reject } of requesters) reject(error);
  }

  /**
   * The given fields must all match the same request, and an absent field matches any. An empty
   * query tells whether there is any request at all.
   */
  hasRequest({ id, origin, type }: { id?: string; origin?: string; type?: string }): boolean {
    return Object.values(this.state.pendingApprovals).some(
      (request) =>
        (id === undefined || request.id === id) &&
        (origin === undefined || request.origin === origin) &&
        (type === undefined || request.type === type),
    );
  }

  updateRequestState({ id, requestState }: { id: string; requestState: Record<string, Json> }): void {
    const request = this.#getRequest(id);
    this.update((state) => {
      // Replaces the whole `requestState`; earlier keys that are absent from the new one are lost.
      state.pendingApprovals = { ...state.pendingApprovals, [id]: { ...request, requestState } };
    });
  }

  startFlow({
    id = crypto.randomUUID(),
    loadingText,
    show = true,
  }: {
    id?: string;
    loadingText?: string;
    show?: boolean;
  } = {}): { id: string } {
    this.update((state) => {
      state.approvalFlows.push({ id, loadingText: loadingText ?? null });
    });
    if (show) this.#showApprovalRequest();
    return { id };
  }

  /**
   * Flows can end in any order, not only the last one.
   */
  endFlow({ id }: { id: string }): void {
    this.#checkFlow(id);
    this.update((state) => {
      state.approvalFlows = state.approvalFlows.filter((flow) => flow.id !== id);
    });
  }

  setFlowLoadingText({ id, loadingText }: { id: string; loadingText: string | null }): void {
    this.#checkFlow(id);
    this.update((state) => {
      for (const flow of state.approvalFlows) if (flow.id === id) flow.loadingText = loadingText;
    });
  }

  async showSuccess({ message, ...options }: ResultOptions & { message?: string | Json[] } = {}): Promise<void> {
    await this.#showResult(ApprovalType.ResultSuccess, options, { message });
  }

  async showError({ error, ...options }: ResultOptions & { error?: string | Json[] } = {}): Promise<void> {
    await this.#showResult(ApprovalType.ResultError, options, { error });
  }

  /** Shows a result. Resolves when the user closes it in any way. */
  async #showResult(
    type: string,
    { flowToEnd, ...options }: ResultOptions,
    content: Record<string, Json | undefined>,
  ): Promise<void> {
    // An unknown flow id rejects the call here, before a result is shown, because the `catch`
    // below covers only the request.
    if (flowToEnd) this.endFlow({ id: flowToEnd });
    // Leaves out absent options, since JSON has no `undefined`. A `null` stays: `{ icon: null,
    // title: undefined }` becomes `{ icon: null }`.
    const given = Object.entries({ ...options, ...content }).filter(([, value]) => value !== undefined);
    const requestData = Object.fromEntries(given) as Record<string, Json>;
    // This origin is exempt from the limit, so several results can be open at once.
    await this.addRequest({ origin: ORIGIN_NEMBRA, type, requestData }, true).catch(() => undefined);
  }

  #getRequest(id: string): ApprovalRequest {
    const request = this.state.pendingApprovals[id];
    if (!request) throw new Error(`Approval request with id '${id}' not found.`);
    return request;
  }

  /** Removes the requester, so that a request is answered once, even if it stays visible until its result. */
  #takeRequester(id: string): Requester {
    const requester = this.#requesters.get(id);
    if (!requester) throw new Error(`Approval request with id '${id}' not found.`);
    this.#requesters.delete(id);
    return requester;
  }

  #delete(id: string): void {
    // Can be called twice for one request, or after `clearRequests`, and then leaves the state
    // alone.
    if (!this.state.pendingApprovals[id]) return;
    this.update((state) => {
      delete state.pendingApprovals[id];
    });
  }

  #checkFlow(id: string): void {
    if (!this.state.approvalFlows.some((flow) => flow.id === id)) throw new Error(`No approval flow has the id ${id}`);
  }
}
