/*
 * Runs a request through middleware that return a value instead of writing to a shared response.
 * `handle` starts at index 0, and each `next` call runs the middleware after it, so results and
 * exceptions travel back through the awaiting callers. `asV2Middleware` lets a callback middleware
 * take part by running it in a small chain of its own.
 */
import { JsonRpcError, rpcErrors } from '@nembra/primitives';
import { toFailure } from './errors';
import { runMiddleware } from './JsonRpcEngine';
import type { JsonRpcId, JsonRpcRequest, JsonRpcResponse, Middleware, MiddlewareV2, PendingResponse } from './types';

/** Passes requests through middleware that return their result. */
export class JsonRpcEngineV2 {
  readonly #middleware: readonly MiddlewareV2[];

  private constructor(middleware: readonly MiddlewareV2[]) {
    this.#middleware = middleware;
  }

  static create({ middleware }: { middleware: readonly MiddlewareV2[] }): JsonRpcEngineV2 {
    return new JsonRpcEngineV2(middleware);
  }

  /** Returns the result, or throws the error of the middleware that refused. */
  handle(request: JsonRpcRequest): Promise<unknown> {
    return this.#runFrom(0, request);
  }

  async respond(request: JsonRpcRequest & { id: JsonRpcId }): Promise<JsonRpcResponse> {
    const { id } = request;
    try {
      return { id, jsonrpc: '2.0', result: (await this.handle(request)) ?? null };
    } catch (error) {
      return { id, jsonrpc: '2.0', error: toFailure(error) };
    }
  }

  async #runFrom(index: number, request: JsonRpcRequest): Promise<unknown> {
    const middleware = this.#middleware[index];
    if (!middleware) throw rpcErrors.methodNotFound({ data: { method: request.method } });
    // Without an argument `next` passes the same request on; a changed one reaches only the
    // middleware further down.
    return middleware({ request, next: (changed = request) => this.#runFrom(index + 1, changed) });
  }
}

/** Adapts a middleware that calls `next` and `end` to this engine. */
export function asV2Middleware(middleware: Middleware): MiddlewareV2 {
  return async ({ request, next }) => {
    const response: PendingResponse = { id: request.id, jsonrpc: '2.0' };
    // Stands in for the rest of a callback chain: the adapted middleware's `next` leads here, and
    // its return handler runs once this engine's later middleware have answered.
    const passOn: Middleware = async (passed, pending, _next, end) => {
      pending.result = await next(passed);
      end();
    };
    await runMiddleware([middleware, passOn], request, response);
    const { error, result } = response;
    // `runMiddleware` records failures in the response instead of throwing them, so they are
    // thrown here to reach the callers of `next` and `handle`.
    if (error) throw new JsonRpcError(error.code, error.message, error.data);
    return result;
  };
}
