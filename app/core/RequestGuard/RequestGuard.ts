import { getEvmChainIdOfScope } from '@nembra/caip25';
import type { JsonRpcRequest, Middleware } from '@nembra/json-rpc-engine';
import { isMoxelId } from '@nembra/moxel-utils';
import {
  type ApprovalRequest,
  isClearedRequest,
  isObject,
  isUserRejection,
  requestClearedError,
  rpcErrors,
} from '@nembra/primitives';
import { onRPCRequestRejectedByUser } from '~/actions/originThrottling';
import { clearApprovals, MESSAGE_TYPE, TYPED_DATA_METHODS } from '~/core/RPCMethods';
import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { NUMBER_OF_REJECTIONS_THRESHOLD, selectIsOriginBlockedForRPCRequests } from '~/selectors/originThrottling';
import { getCallsOfMoxel, getRequestNames } from './getRequestNames';

/**
 * Methods that always ask the user or switch the site's network. A site that may not ask gets an error for them at
 * once. Other requests are stopped only when their question is about to be shown.
 */
const getAskingMethods = (): readonly unknown[] => [
  ...TYPED_DATA_METHODS,
  MESSAGE_TYPE.PERSONAL_SIGN,
  MESSAGE_TYPE.ADD_ETHEREUM_CHAIN,
  MESSAGE_TYPE.SWITCH_ETHEREUM_CHAIN,
  MESSAGE_TYPE.WATCH_ASSET,
  MESSAGE_TYPE.ETH_REQUEST_ACCOUNTS,
  MESSAGE_TYPE.WALLET_CREATE_SESSION,
  'eth_sendTransaction',
  'wallet_requestPermissions',
  'wallet_sendCalls',
];

/**
 * More than a user would answer. Each waiting request costs memory and requests to the node before the user sees it.
 */
const MOST_WAITING = 20;

export type RequestGuardOptions = {
  /** The subject of the connection's permission. Refusals are counted for it, too. */
  subject: string;
  /** Whether the user can see which site or app is asking. */
  isInFront?(): boolean;
  /** For connections that store their requests: returns the key under which this request will be looked up. */
  getKeyOfRequest?(id: unknown): string | undefined;
};

export type GuardedAnswer<Result> = (name: string, claim: (name: string) => void) => Promise<Result>;

type Condition = (question: Pick<ApprovalRequest, 'type'>) => boolean;

/** A request of a dapp or a Moxel, from its arrival until it is answered and its last question is closed. */
type GuardedRequest = {
  readonly guard: RequestGuard;
  /** The dapp's id of the request. */
  readonly id: unknown;
  readonly key: string;
  /** The names by which its questions are recognised. */
  readonly names: Set<unknown>;
  readonly isAsking: boolean;
  /** If a Moxel made this request: the requests that it was handling at that time. */
  readonly callers: readonly GuardedRequest[];
  /** Conditions for the questions that were withdrawn. */
  readonly withdrawals: Condition[];
  isAnswered: boolean;
  isRefused: boolean;
};

/** The open requests of all connections. */
const requests = new Set<GuardedRequest>();
/** The requests behind each approval, by its id. A Moxel may be handling several requests when it asks. */
const questions = new Map<string, readonly GuardedRequest[]>();

/**
 * Checks every question that a connection wants to ask the user. It is shown only if the user can see who is asking,
 * has not refused too often, and the connection and its permission still exist. When one of these ends, its open
 * questions are withdrawn.
 */
export class RequestGuard {
  readonly #options: RequestGuardOptions;
  readonly #connectionId = crypto.randomUUID();
  readonly #controller = new AbortController();
  #count = 0;

  constructor(options: RequestGuardOptions) {
    this.#options = options;
  }

  get subject(): string {
    return this.#options.subject;
  }

  /** Creates the middleware that gives each request its key, and the functions that link questions to it. */
  createMiddleware(): Middleware {
    return (request, response, next) => {
      const guarded = this.#open(request.id, isAsking(request), request.method !== MESSAGE_TYPE.ETH_REQUEST_ACCOUNTS);
      request.key = guarded.key;
      request.signal = this.#controller.signal;
      request.claim = (name) => void guarded.names.add(name);
      request.checkMayAsk = (type) => {
        const obstacle = findObstacle(guarded, { type });
        if (obstacle) throw obstacle;
      };
      request.noteRefusal = () => this.noteRefusal();
      next((proceed) => {
        this.#close(guarded, response.error);
        proceed();
      });
    };
  }

  /**
   * Guards a request that does not pass through the engine and always asks the user. Its approval must have the given
   * name, or a claimed one, as its id or key.
   */
  async run<Result>(id: unknown, answer: GuardedAnswer<Result>): Promise<Result> {
    const guarded = this.#open(id, true);
    const name = crypto.randomUUID();
    guarded.names.add(name);
    try {
      const result = await answer(name, (claimed) => void guarded.names.add(claimed));
      this.#close(guarded);
      return result;
    } catch (error) {
      this.#close(guarded, error);
      throw error;
    }
  }

  /**
   * Withdraws the questions of all current requests, or of the one with this id, including those that are still being
   * prepared.
   */
  withdraw(isMeant: Condition = () => true, id?: unknown): void {
    for (const request of requests) {
      if (request.guard === this && (id === undefined || request.id === id)) request.withdrawals.push(isMeant);
    }
    clearWithdrawn();
  }

  /** Call this when the connection has ended, so that no answer can reach it. */
  end(): void {
    this.#controller.abort();
    this.withdraw();
  }

  /** Returns why the user cannot be asked now. */
  findObstacle(): Error | undefined {
    const { subject, isInFront } = this.#options;
    if (isInFront?.() === false) return rpcErrors.resourceUnavailable('Only the tab that is open can ask the user.');
    return findBlock(subject);
  }

  /** Counts a refusal. A site with too many is blocked for a while. Alerts that replace a question count, too. */
  noteRefusal(): void {
    const { subject } = this.#options;
    const { store } = ReduxService;
    store.dispatch(onRPCRequestRejectedByUser(subject));
    if (store.getState().originThrottling.origins[subject]?.rejections !== NUMBER_OF_REJECTIONS_THRESHOLD) return;
    // The site's other requests would otherwise cover the question whether to block it.
    for (const { guard } of requests) if (guard.subject === subject) guard.withdraw();
    NavigationHolder.navigation?.navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, {
      screen: RouteNames.MODAL.ORIGIN_SPAM_MODAL,
      params: { origin: subject },
    });
  }

  #open(id: unknown, isSureToAsk: boolean, needsFront = true): GuardedRequest {
    const { subject, getKeyOfRequest } = this.#options;
    if (isSureToAsk) {
      // A connected site gets its accounts without a question, so `eth_requestAccounts` is also allowed in the
      // background.
      const obstacle = needsFront ? this.findObstacle() : findBlock(subject);
      if (obstacle) throw obstacle;
      const waiting = [...requests].filter(
        ({ guard, isAsking: asks, isAnswered }) => guard.subject === subject && asks && !isAnswered,
      );
      if (waiting.length >= MOST_WAITING) throw rpcErrors.limitExceeded('Too many requests wait for the user.');
    }
    this.#count += 1;
    const key = `${getKeyOfRequest?.(id) ?? this.#connectionId}:${this.#count}`;
    const request: GuardedRequest = {
      guard: this,
      id,
      key,
      names: new Set([key]),
      isAsking: isSureToAsk,
      callers: isMoxelId(subject) ? findCallers(subject) : [],
      withdrawals: [],
      isAnswered: false,
      isRefused: false,
    };
    requests.add(request);
    return request;
  }

  #close(request: GuardedRequest, error?: unknown): void {
    request.isAnswered = true;
    forgetIfOver(request);
    noteOutcome(request, error);
  }
}

/**
 * Call this for every question to the user before it is shown. Throws if the dapp or Moxel behind it may not ask now.
 */
export function guardQuestion(question: ApprovalRequest, answer: Promise<unknown>): void {
  if (requests.size === 0) return;
  const { id, origin } = question;
  let behind = findOpen(getRequestNames(question));
  if (behind.length === 0 && isMoxelId(origin)) behind = findCallers(origin, id);
  if (behind.length === 0) return;
  const obstacle = findCommon(behind, (request) => findObstacle(request, question));
  if (obstacle) throw obstacle;
  questions.set(id, behind);
  const close = (error?: unknown) => {
    questions.delete(id);
    for (const request of withCallers(behind)) {
      forgetIfOver(request);
      noteOutcome(request, error);
    }
  };
  answer.then(() => close(), close);
}

/**
 * Whether a request may ask the user. For non-EVM chains that is assumed of every method, because only their Moxels
 * know.
 */
function isAsking({ method, params }: JsonRpcRequest): boolean {
  if (method !== MESSAGE_TYPE.WALLET_INVOKE_METHOD) return getAskingMethods().includes(method);
  const { scope, request } = isObject(params) ? (params as Record<string, unknown>) : {};
  const isOfEthereum = typeof scope === 'string' && getEvmChainIdOfScope(scope) !== undefined;
  return !isOfEthereum || (isObject(request) && getAskingMethods().includes(request.method));
}

const findOpen = (names: readonly unknown[]): GuardedRequest[] =>
  [...requests].filter(({ isAnswered, names: own }) => !isAnswered && names.some((name) => own.has(name)));

/** Returns the requests that a Moxel is handling, or none if it is also handling a request of the wallet itself. */
function findCallers(moxelId: string, questionId?: string): GuardedRequest[] {
  const calls = getCallsOfMoxel(moxelId, questionId).map(findOpen);
  return calls.some((found) => found.length === 0) ? [] : calls.flat();
}

const withCallers = (behind: readonly GuardedRequest[]): GuardedRequest[] =>
  behind.flatMap((request) => [request, ...withCallers(request.callers)]);

/** Returns the first result if every request has one, otherwise undefined. */
function findCommon<Found>(
  behind: readonly GuardedRequest[],
  find: (request: GuardedRequest) => Found | undefined,
): Found | undefined {
  const found = behind.map(find);
  return found.includes(undefined) ? undefined : found[0];
}

/** Returns why a request may not ask now. A Moxel may not ask on behalf of requests that may not ask themselves. */
function findObstacle(request: GuardedRequest, question: Parameters<Condition>[0]): Error | undefined {
  if (isWithdrawn(request, question)) return requestClearedError();
  return request.guard.findObstacle() ?? findCommon(request.callers, (caller) => findObstacle(caller, question));
}

function isWithdrawn({ withdrawals, callers }: GuardedRequest, question: Parameters<Condition>[0]): boolean {
  if (withdrawals.some((isMeant) => isMeant(question))) return true;
  return callers.length > 0 && callers.every((caller) => isWithdrawn(caller, question));
}

function clearWithdrawn(): void {
  clearApprovals((question) => questions.get(question.id)?.every((request) => isWithdrawn(request, question)) ?? false);
}

function forgetIfOver(request: GuardedRequest): void {
  const isOpen = !request.isAnswered || [...questions.values()].some((behind) => withCallers(behind).includes(request));
  if (!isOpen) requests.delete(request);
}

function findBlock(subject: string): Error | undefined {
  return selectIsOriginBlockedForRPCRequests(ReduxService.store.getState(), subject)
    ? rpcErrors.limitExceeded('The user has refused too many requests of this site. Try again later.')
    : undefined;
}

/** The approval and the answer of its request report the same refusal, which counts once. */
function noteOutcome(request: GuardedRequest, error: unknown): void {
  if (request.isRefused || !isUserRejection(error) || isClearedRequest(error)) return;
  request.isRefused = true;
  request.guard.noteRefusal();
}
