import { type Messenger, withTimeLimit } from '@nembra/controller-host';
import {
  createStreamMiddleware,
  isId,
  JsonRpcEngine,
  type JsonRpcRequest,
  ObjectStream,
  pipeline,
  setupMultiplex,
} from '@nembra/json-rpc-engine';
import {
  type ExecutionServiceActions,
  type ExecutionServiceEvents,
  type ExecutionServiceMethods,
  logError,
  type MoxelError,
} from '@nembra/moxel-utils';
import { errorCodes, isObject, JsonRpcError } from '@nembra/primitives';
import { createWebViewStream, type SandboxWebView } from './createWebViewStream';

export type ExecutionServiceMessenger = Messenger<'ExecutionService', ExecutionServiceActions, ExecutionServiceEvents>;

export type ExecutionServiceOptions = {
  messenger: ExecutionServiceMessenger;
  /** Receives the stream of requests from the Moxel to the wallet. */
  setupMoxelProvider(moxelId: string, connectionStream: ObjectStream): void;
  /** Resolves with the page's first message. */
  createWebView(moxelId: string, options: { hasNetwork: boolean }): Promise<SandboxWebView>;
  removeWebView(moxelId: string): void;
  /** The time limit for loading the page, and then for starting the Moxel's code. */
  startLimitMs?: number;
};

const MOXEL_STREAM_NAMES = { COMMAND: 'command', JSON_RPC: 'jsonRpc' } as const;
const START_LIMIT_MS = 60_000;
/**
 * Limits the open requests of a Moxel that never reads its answers or calls itself without end, which would block the
 * wallet.
 */
const MOST_OPEN_REQUESTS = 1_000;

type Job = {
  id: string;
  /** Cancels a start in progress, which would otherwise wait for a removed page. */
  stop(): void;
  stream?: ObjectStream;
  rpcEngine?: JsonRpcEngine;
};

/** Runs each Moxel in its own hidden web view, which exists only while the Moxel runs. */
export class WebViewExecutionService implements ExecutionServiceMethods {
  readonly #options: ExecutionServiceOptions;
  readonly #startLimitMs: number;
  readonly #jobs = new Map<string, Job>();
  #isDestroyed = false;

  constructor(options: ExecutionServiceOptions) {
    this.#options = options;
    this.#startLimitMs = options.startLimitMs ?? START_LIMIT_MS;
    options.messenger.registerMethodActionHandlers(this, ['executeMoxel', 'terminateMoxel', 'handleMoxelRequest']);
  }

  async executeMoxel({ moxelId, sourceCode, endowments }: Parameters<ExecutionServiceMethods['executeMoxel']>[0]) {
    const wasStopped = () => new Error(`Moxel "${moxelId}" was stopped.`);
    // A late start would create a web view in place of the next wallet's.
    if (this.#isDestroyed) throw wasStopped();
    if (this.#jobs.has(moxelId)) throw new Error(`Moxel "${moxelId}" is already being executed.`);
    let stop = () => {};
    const stopped = new Promise<never>((_, reject) => {
      stop = () => reject(wasStopped());
    });
    stopped.catch(() => undefined);
    const job: Job = { id: moxelId, stop };
    this.#jobs.set(moxelId, job);
    const start = async () => {
      await this.#startJob(job, endowments.includes('fetch'));
      await this.#command(job, 'ping');
      return this.#command(job, 'executeMoxel', { sourceCode, endowments });
    };
    try {
      return await withTimeLimit(Promise.race([start(), stopped]), this.#startLimitMs, () => {
        throw new Error(`Moxel "${moxelId}" did not start in time.`);
      });
    } catch (error) {
      // It may have been started again meanwhile.
      if (this.#jobs.get(moxelId) === job) await this.terminateMoxel(moxelId);
      throw error;
    }
  }

  async terminateMoxel(moxelId: string): Promise<void> {
    const job = this.#jobs.get(moxelId);
    if (!job) return;
    this.#jobs.delete(moxelId);
    job.stop();
    job.stream?.destroy();
    this.#options.removeWebView(moxelId);
  }

  async handleMoxelRequest(moxelId: string, request: Parameters<ExecutionServiceMethods['handleMoxelRequest']>[1]) {
    const job = this.#jobs.get(moxelId);
    if (!job) throw new Error(`Moxel "${moxelId}" is not running.`);
    return this.#command(job, 'handleRequest', request);
  }

  destroy(): void {
    this.#isDestroyed = true;
    for (const moxelId of [...this.#jobs.keys()]) void this.terminateMoxel(moxelId);
  }

  async #startJob(job: Job, hasNetwork: boolean): Promise<void> {
    const { id: moxelId } = job;
    const webView = await this.#options.createWebView(moxelId, { hasNetwork });
    // It may have been stopped and started again while its page was loading.
    if (this.#jobs.get(moxelId) !== job) throw new Error(`Moxel "${moxelId}" was stopped.`);
    const stream = createWebViewStream(webView);
    const mux = setupMultiplex(stream, (error) => logStreamEnd(`"${moxelId}" stream failure.`, error));
    const command = mux.createStream(MOXEL_STREAM_NAMES.COMMAND);
    this.#options.setupMoxelProvider(moxelId, this.#watch(moxelId, mux.createStream(MOXEL_STREAM_NAMES.JSON_RPC)));

    const { middleware, stream: commands } = createStreamMiddleware();
    command.onData((message) => {
      if (isObject(message) && message.method === 'unhandledError') {
        this.#options.messenger.publish('ExecutionService:unhandledError', moxelId, message.params as MoxelError);
      }
    });
    pipeline([commands, command, commands], (error) => logStreamEnd('Command stream failure.', error));
    const rpcEngine = new JsonRpcEngine();
    rpcEngine.push(middleware);
    Object.assign(job, { stream, rpcEngine });
  }

  /** Reports each request that the wallet accepts from the Moxel, and its answer. */
  #watch(moxelId: string, stream: ObjectStream): ObjectStream {
    const open = new Set<string>();
    const keyOf = (message: unknown) => {
      if (!isObject(message) || !isObject(message.data) || !isId(message.data.id)) return undefined;
      return JSON.stringify([message.name, message.data.id]);
    };
    const watched = new ObjectStream({
      write: (message) => {
        const key = keyOf(message);
        if (key && open.delete(key)) this.#options.messenger.publish('ExecutionService:outboundResponse', moxelId);
        stream.write(message);
      },
    });
    stream.onData((message) => {
      const key = keyOf(message);
      if (key && !open.has(key)) {
        if (open.size >= MOST_OPEN_REQUESTS) {
          const error = { code: errorCodes.rpc.limitExceeded, message: 'The Moxel has too many open requests.' };
          this.#options.messenger.publish('ExecutionService:unhandledError', moxelId, error);
          return;
        }
        open.add(key);
        this.#options.messenger.publish('ExecutionService:outboundRequest', moxelId);
      }
      watched.push(message);
    });
    stream.onClose((error) => watched.destroy(error));
    watched.onClose((error) => stream.destroy(error));
    return watched;
  }

  async #command({ id: moxelId, rpcEngine }: Job, method: string, params?: unknown): Promise<unknown> {
    if (!rpcEngine) throw new Error(`Moxel "${moxelId}" is not running.`);
    const request: JsonRpcRequest & { id: number } = { id: 1, jsonrpc: '2.0', method, params };
    const { result, error } = await rpcEngine.respond(request);
    if (error) throw new JsonRpcError(error.code ?? errorCodes.rpc.internal, error.message, error.data);
    return result;
  }
}

function logStreamEnd(message: string, error: unknown): void {
  if (error && !`${(error as Error).message}`.includes('Premature close')) logError(message, error);
}
