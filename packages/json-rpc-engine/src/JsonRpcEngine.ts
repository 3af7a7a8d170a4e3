/*
 * Runs a JSON-RPC request through a chain of callbacks that share one mutable response object.
 * `respond` starts the chain and builds the final response from what was left in that object;
 * `runMiddleware` calls the first middleware and recurses over the rest when it calls `next`.
 * Notifications take a separate path, from `emit` to the registered listeners. `destroy` drops the
 * listeners and makes new requests fail, but requests already in the chain run on.
 */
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
/** Converts an error to the form that the client receives. */
type TranslateError = (error: unknown) => unknown;

const asItIs: TranslateError = (error) => error;

/** Passes each request through its middleware in order. Every request is answered. */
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

  push(...middleware: Middleware[]): void {
    this.#middleware.push(...middleware);
  }

  async respond(request: JsonRpcRequest & { id: JsonRpcId }): Promise<JsonRpcResponse> {
    const response: PendingResponse = { id: request.id, jsonrpc: '2.0' };
    if (this.#isDestroyed) response.error = toFailure(rpcErrors.internal('The connection has ended.'));
    else await runMiddleware(this.#middleware, request, response, this.#translateError);
    const { id } = request;
    // JSON has no `undefined`, so a missing result becomes null.
    if (response.error) return { id, jsonrpc: '2.0', error: response.error };
    return { id, jsonrpc: '2.0', result: response.result ?? null };
  }

  on(_event: 'notification', listener: NotificationListener): void {
    this.#listeners.add(listener);
  }

  removeListener(_event: 'notification', listener: NotificationListener): void {
    this.#listeners.delete(listener);
  }

  /** Sends the client a notification. */
  emit(_event: 'notification', notification: JsonRpcNotification): void {
    // Loops over a copy, so a listener may add or remove listeners without affecting this round.
    for (const listener of [...this.#listeners]) listener(notification);
  }

  destroy(): void {
    this.#isDestroyed = true;
    this.#listeners.clear();
  }
}

/** Resolves when the response contains a result or an error. */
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
    // Returns true to the first caller only, so a middleware gets one decision: a second `next` or
    // `end` has no effect.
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
          // The rest of the chain settles before the return handler runs, so with two middleware
          // the second one's handler runs first. The handler gets `finish` and can still turn the
          // result into an error.
          runMiddleware(later, request, response, translateError)
            .then(() => (returnHandler ? returnHandler(finish) : finish()))
            .catch(finish);
        },
        (error) => {
          if (decide()) finish(error);
        },
      );
      // Callback middleware may call `next` or `end` long after it has returned, so a missing
      // answer is no error yet.
      if (!(work instanceof Promise)) return;
      await work;
      // The middleware has ended without an answer, and no other will give one.
      if (decide()) finish(rpcErrors.internal('The request was not answered.'));
    };
    run().catch((error) => {
      decide();
      // `finish` takes a missing error for success, hence the fallback when the rejection has no
      // value.
      finish(error ?? rpcErrors.internal());
    });
  });
}
