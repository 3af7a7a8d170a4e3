import { rpcErrors } from '@nembra/primitives';
import { toFailure } from './errors';
import type {
  JsonRpcId,
  JsonRpcNotification,
  JsonRpcRequest,
  JsonRpcResponse,
  Middleware,
  PendingResponse,
} from './types';

type NotificationListener = (notification: JsonRpcNotification) => void;
/** What the other side hears of an error. */
type TranslateError = (error: unknown) => unknown;

const asItIs: TranslateError = (error) => error;

/** Takes each request through its middleware, in their order. Every request is answered. */
export class JsonRpcEngine {
  readonly #middleware: Middleware[] = [];
  readonly #listeners = new Set<NotificationListener>();
  readonly #translateError: TranslateError;
  #isDestroyed = false;

  constructor({ translateError = asItIs }: { translateError?: TranslateError } = {}) {
    this.#translateError = translateError;
  }

  get isDestroyed(): boolean {
    return this.#isDestroyed;
  }

  /** Puts a middleware behind the others. */
  push(...middleware: Middleware[]): void {
    this.#middleware.push(...middleware);
  }

  async respond(request: JsonRpcRequest & { id: JsonRpcId }): Promise<JsonRpcResponse> {
    const response: PendingResponse = { id: request.id, jsonrpc: '2.0' };
    if (this.#isDestroyed) response.error = toFailure(rpcErrors.internal('The connection has ended.'));
    else await runMiddleware(this.#middleware, request, response, this.#translateError);
    const { id } = request;
    // JSON has no way to say "nothing" but null.
    if (response.error) return { id, jsonrpc: '2.0', error: response.error };
    return { id, jsonrpc: '2.0', result: response.result ?? null };
  }

  on(_event: 'notification', listener: NotificationListener): void {
    this.#listeners.add(listener);
  }

  removeListener(_event: 'notification', listener: NotificationListener): void {
    this.#listeners.delete(listener);
  }

  /** Tells the other side something that it has not asked for. */
  emit(_event: 'notification', notification: JsonRpcNotification): void {
    for (const listener of [...this.#listeners]) listener(notification);
  }

  destroy(): void {
    this.#isDestroyed = true;
    this.#listeners.clear();
  }
}

/** Resolves when the response holds its result or its error. */
export async function runMiddleware(
  middleware: readonly Middleware[],
  request: JsonRpcRequest,
  response: PendingResponse,
  translateError = asItIs,
): Promise<void> {
  const [current, ...later] = middleware;
  if (!current) {
    response.error = toFailure(rpcErrors.methodNotFound({ data: { method: request.method } }));
    return;
  }
  await new Promise<void>((resolve) => {
    let isDecided = false;
    const decide = () => {
      const isFirst = !isDecided;
      isDecided = true;
      return isFirst;
    };
    const finish = (error?: unknown) => {
      if (error) {
        delete response.result;
        response.error = toFailure(translateError(error));
      }
      resolve();
    };
    const run = async () => {
      const work = current(
        request,
        response,
        (returnHandler) => {
          if (!decide()) return;
          runMiddleware(later, request, response, translateError)
            .then(() => (returnHandler ? returnHandler(finish) : finish()))
            .catch(finish);
        },
        (error) => {
          if (decide()) finish(error);
        },
      );
      if (!(work instanceof Promise)) return;
      await work;
      // Its work is over, and nobody is left who could answer.
      if (decide()) finish(rpcErrors.internal('The request was not answered.'));
    };
    run().catch((error) => {
      decide();
      finish(error ?? rpcErrors.internal());
    });
  });
}
