import { wait } from '@nembra/controller-host';
import { errorCodes, type Hex, isHex, JsonRpcError } from '@nembra/primitives';
import { freeze } from 'immer';
import type { NodeRequest, Provider } from '../types';
import type { PollingBlockTracker } from './PollingBlockTracker';

type Send = (request: NodeRequest) => Promise<unknown>;

/** Answers a request itself, or passes it on, possibly changed. */
export type Middleware = (request: NodeRequest, next: Send) => Promise<unknown>;

/** The last middleware must answer every request. */
export function createProvider(middlewares: readonly Middleware[]): Provider {
  const send = middlewares.reduceRight<Send>(
    (next, middleware) => (request) => middleware(request, next),
    async ({ method }) => {
      throw new JsonRpcError(errorCodes.rpc.methodNotFound, `Nothing answers ${method}`);
    },
  );
  return { request: <Result>(request: NodeRequest) => send(request) as Promise<Result> };
}

/** The index of each method's block parameter. */
const BLOCK_PARAMETER: Readonly<Record<string, number>> = {
  eth_call: 1,
  eth_getBalance: 1,
  eth_getBlockByNumber: 0,
  eth_getCode: 1,
  eth_getStorageAt: 2,
};

// `eth_getBlockByNumber` always asks the node: its callers want the fees of the newest block, or to know whether the
// node works.
const isTiedToSeenBlock = ({ method }: NodeRequest) =>
  Object.hasOwn(BLOCK_PARAMETER, method) && method !== 'eth_getBlockByNumber';

/** Answers `eth_chainId` with the configured chain. */
export function createChainIdMiddleware(chainId: Hex): Middleware {
  return async (request, next) => (request.method === 'eth_chainId' ? chainId : next(request));
}

export function createNetworkAndChainIdMiddleware(chainId: Hex): Middleware {
  const answerChainId = createChainIdMiddleware(chainId);
  return async (request, next) =>
    request.method === 'net_version' ? BigInt(chainId).toString() : answerChainId(request, next);
}

/** Caches responses until the tracker sees a newer block. */
export function createBlockCacheMiddleware(blockTracker: PollingBlockTracker): Middleware {
  let cachedBlock: Hex | undefined;
  const answers = new Map<string, unknown>();
  return async (request, next) => {
    const block = blockOf(request);
    if (!isTiedToSeenBlock(request) || !isHex(block)) return next(request);

    const latestBlock = await blockTracker.getLatestBlock();
    if (latestBlock !== cachedBlock) {
      answers.clear();
      cachedBlock = latestBlock;
    }
    const key = keyOf(request);
    if (answers.has(key)) return answers.get(key);

    const answer = freeze(await next(request), true);
    // If a newer block has arrived meanwhile, the cache was cleared, and this answer does not belong into the new
    // one.
    if (cachedBlock === latestBlock && !isEmpty(answer)) answers.set(key, answer);
    return answer;
  };
}

const READING_METHOD =
  /^(eth_(get(?!Filter)\w+|call|estimateGas|blockNumber|gasPrice|feeHistory|maxPriorityFeePerGas)|net_version)$/;

/** Lets concurrent equal requests share one. */
export function createInflightCacheMiddleware(): Middleware {
  const underWay = new Map<string, Promise<unknown>>();
  return (request, next) => {
    if (!READING_METHOD.test(request.method)) return next(request);
    const key = keyOf(request);
    const answer =
      underWay.get(key) ??
      next(request)
        .then((result) => freeze(result, true))
        .finally(() => underWay.delete(key));
    underWay.set(key, answer);
    return answer;
  };
}

/**
 * Replaces "latest" with the tracker's newest block, so that several reads fit together. If a node does not have that
 * block yet, it answers for its own newest one.
 */
export function createBlockReferenceMiddleware(
  blockTracker: PollingBlockTracker,
  age?: { maxAgeMs: number },
): Middleware {
  return async (request, next) => {
    if (!isTiedToSeenBlock(request) || blockOf(request) !== 'latest') return next(request);
    const latestBlock = await blockTracker.getLatestBlock(age);
    try {
      return await next(withBlock(request, latestBlock));
    } catch (error) {
      if (!(error instanceof JsonRpcError) || !BLOCK_IS_MISSING.includes(error.code)) throw error;
      return next(request);
    }
  };
}

const BLOCK_IS_MISSING: readonly number[] = [
  errorCodes.rpc.invalidInput,
  errorCodes.rpc.resourceNotFound,
  errorCodes.rpc.invalidParams,
];

/** Retries when a node does not have a block yet that the tracker has seen. */
export function createRetryOnEmptyMiddleware(
  blockTracker: PollingBlockTracker,
  provider: Provider,
  retryDelaysMs: readonly number[] = [500, 1_000],
): Middleware {
  return async (request, next) => {
    const block = blockOf(request);
    let answer = await next(request);
    for (const delayMs of retryDelaysMs) {
      const seenBlock = blockTracker.getCurrentBlock();
      if (!isEmpty(answer) || !isHex(block) || !seenBlock || BigInt(block) > BigInt(seenBlock)) return answer;
      await wait(delayMs);
      answer = await provider.request(request);
    }
    return answer;
  };
}

/**
 * Reports newer blocks in responses to the tracker. Balances are then read after a payment that was just confirmed,
 * and a dapp that knows a block never reads an older state.
 */
export function createBlockTrackerInspectorMiddleware(blockTracker: PollingBlockTracker): Middleware {
  return async (request, next) => {
    const answer = await next(request);
    const isOfTransaction = /^eth_getTransaction(ByHash|Receipt)$/.test(request.method);
    const blockNumber = isOfTransaction ? blockNumberOf(answer) : findMentionedBlock(request, answer);
    if (!isHex(blockNumber)) return answer;
    if (isOfTransaction) blockTracker.noteBlock(blockNumber);
    else blockTracker.raiseBlock(blockNumber);
    return answer;
  };
}

function findMentionedBlock(request: NodeRequest, answer: unknown): unknown {
  const { method } = request;
  if (method === 'eth_blockNumber') return answer;
  if (/^eth_get(Logs|FilterChanges|FilterLogs)$/.test(method)) {
    return Array.isArray(answer) ? blockNumberOf(answer.at(-1)) : undefined;
  }
  // The pending block has a number too.
  if (method !== 'eth_getBlockByNumber' || blockOf(request) === 'pending') return undefined;
  return (answer as { number?: unknown } | null | undefined)?.number;
}

function blockNumberOf(record: unknown): unknown {
  return (record as { blockNumber?: unknown } | null | undefined)?.blockNumber;
}

function blockOf({ method, params }: NodeRequest): unknown {
  const index = Object.hasOwn(BLOCK_PARAMETER, method) ? BLOCK_PARAMETER[method] : undefined;
  if (index === undefined || !Array.isArray(params)) return undefined;
  return params[index] ?? 'latest';
}

function withBlock({ method, params }: NodeRequest, block: Hex): NodeRequest {
  const changed = [...(params as unknown[])];
  changed[BLOCK_PARAMETER[method] as number] = block;
  return { method, params: changed };
}

function keyOf({ method, params }: NodeRequest): string {
  return JSON.stringify([method, params]);
}

function isEmpty(answer: unknown): boolean {
  return answer === null || answer === undefined;
}
