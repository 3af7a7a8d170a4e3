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
 * What is sure to ask the user, or to move the site. It is turned away before anything is done for it. Whatever else asks
 * is stopped when its question comes.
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

/** More than anybody answers. Each takes up room, and the node's time, before it is seen. */
const MOST_WAITING = 20;

export type RequestGuardOptions = {
  /** Under which name the connection holds its permission. Its refusals are counted there, too. */
  subject: string;
  /** Whether the user sees who asks. */
  isInFront?(): boolean;
  /** For a connection that remembers its requests: under which name of the wallet's own it will look for this one. */
  getKeyOfRequest?(id: unknown): string | undefined;
};

export type GuardedAnswer<Result> = (name: string, claim: (name: string) => void) => Promise<Result>;

type Condition = (question: Pick<ApprovalRequest, 'type'>) => boolean;

/** A request of a stranger, from its arrival until it is answered and the last question that it has led to is closed. */
type GuardedRequest = {
  readonly guard: RequestGuard;
  /** That of the dapp. */
  readonly id: unknown;
  readonly key: string;
  /** By these its questions are known. */
  readonly names: Set<unknown>;
  readonly isAsking: boolean;
  /** The requests that a Moxel was at work for when it made this one. */
  readonly callers: readonly GuardedRequest[];
  /** Which of its questions are not wanted any more. */
  readonly withdrawals: Condition[];
  isAnswered: boolean;
  isRefused: boolean;
};

/** Those of all connections. */
const requests = new Set<GuardedRequest>();
/** By approval, the requests behind it. An extension may work for several when it asks. */
const questions = new Map<string, readonly GuardedRequest[]>();

/**
 * Stands between one connection of a stranger and the user. Nothing that the connection leads to is shown unless its user
 * sees who asks, has not refused too often, and the connection and its permission still stand; what is shown goes with
 * them.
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

  /** For an engine. It gives each request its name, and the means to tell which questions are its own. */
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
   * For a request that comes through no engine and is sure to ask: its question has to bear the name, as its id or key, or
   * one that it claims.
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
   * Takes away what the requests of this moment, or the one with the id, ask of the user, also what is still being
   * prepared.
   */
  withdraw(isMeant: Condition = () => true, id?: unknown): void {
    for (const request of requests) {
      if (request.guard === this && (id === undefined || request.id === id)) request.withdrawals.push(isMeant);
    }
    clearWithdrawn();
  }

  /** The connection is over: an answer reaches it no more. */
  end(): void {
    this.#controller.abort();
    this.withdraw();
  }

  /** Why the user cannot be asked now. */
  findObstacle(): Error | undefined {
    const { subject, isInFront } = this.#options;
    if (isInFront?.() === false) return rpcErrors.resourceUnavailable('Only the tab that is open can ask the user.');
    return findBlock(subject);
  }

  /**
   * A site that keeps asking for what the user refuses is stopped for a while. What the user is told in place of a question
   * counts, too.
   */
  noteRefusal(): void {
    const { subject } = this.#options;
    const { store } = ReduxService;
    store.dispatch(onRPCRequestRejectedByUser(subject));
    if (store.getState().originThrottling.origins[subject]?.rejections !== NUMBER_OF_REJECTIONS_THRESHOLD) return;
    // What it has asked beside would come up over the question whether it may go on.
    for (const { guard } of requests) if (guard.subject === subject) guard.withdraw();
    NavigationHolder.navigation?.navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, {
      screen: RouteNames.MODAL.ORIGIN_SPAM_MODAL,
      params: { origin: subject },
    });
  }

  #open(id: unknown, isSureToAsk: boolean, needsFront = true): GuardedRequest {
    const { subject, getKeyOfRequest } = this.#options;
    if (isSureToAsk) {
      // A connected site hears its accounts without a question.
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

/** Every question to the user passes here before it is shown. It fails for one that a stranger may not ask now. */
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

/** Besides the methods that are known to ask, all that other chains offer: only their Moxels know which of it does. */
function isAsking({ method, params }: JsonRpcRequest): boolean {
  if (method !== MESSAGE_TYPE.WALLET_INVOKE_METHOD) return getAskingMethods().includes(method);
  const { scope, request } = isObject(params) ? (params as Record<string, unknown>) : {};
  const isOfEthereum = typeof scope === 'string' && getEvmChainIdOfScope(scope) !== undefined;
  return !isOfEthereum || (isObject(request) && getAskingMethods().includes(request.method));
}

const findOpen = (names: readonly unknown[]): GuardedRequest[] =>
  [...requests].filter(({ isAnswered, names: own }) => !isAnswered && names.some((name) => own.has(name)));

/** The requests that a Moxel is at work for. There are none while it is also at work for the wallet itself. */
function findCallers(moxelId: string, questionId?: string): GuardedRequest[] {
  const calls = getCallsOfMoxel(moxelId, questionId).map(findOpen);
  return calls.some((found) => found.length === 0) ? [] : calls.flat();
}

const withCallers = (behind: readonly GuardedRequest[]): GuardedRequest[] =>
  behind.flatMap((request) => [request, ...withCallers(request.callers)]);

/** What all have, if there are any. */
function findCommon<Found>(
  behind: readonly GuardedRequest[],
  find: (request: GuardedRequest) => Found | undefined,
): Found | undefined {
  const found = behind.map(find);
  return found.includes(undefined) ? undefined : found[0];
}

/** Nor may a Moxel ask for those who may not ask themselves. */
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

/** A question and the answer of its request tell of one refusal. */
function noteOutcome(request: GuardedRequest, error: unknown): void {
  if (request.isRefused || !isUserRejection(error) || isClearedRequest(error)) return;
  request.isRefused = true;
  request.guard.noteRefusal();
}
