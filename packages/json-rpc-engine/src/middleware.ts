import { rpcErrors } from '@nembra/primitives';
import type { End, JsonRpcRequest, Middleware, Next, PendingResponse } from './types';

/** Handles each method with the middleware of its name, and passes all other requests on. */
export function createScaffoldMiddleware(middlewareByMethod: Readonly<Record<string, Middleware>>): Middleware {
  return (request, response, next, end) => {
    const { method } = request;
    if (!Object.hasOwn(middlewareByMethod, method)) return next();
    return middlewareByMethod[method]!(request, response, next, end);
  };
}

/** A middleware that sets the response's result. If it throws, the request is answered with the error. */
export function createAsyncMiddleware(
  answer: (request: JsonRpcRequest, response: PendingResponse) => Promise<void>,
): Middleware {
  return async (request, response, _next, end) => {
    await answer(request, response);
    end();
  };
}

export type MethodHandler<Hooks extends object> = {
  methodNames: readonly string[];
  /** The hooks that the handler receives. */
  hookNames: { readonly [Name in keyof Hooks]?: true };
  implementation(request: JsonRpcRequest, response: PendingResponse, next: Next, end: End, hooks: Hooks): unknown;
};

/** Handles the methods of the handlers. Each receives only the hooks that it names. */
export function createMethodMiddleware<Hooks extends object>(
  // biome-ignore lint/suspicious/noExplicitAny: each handler has its own hooks.
  handlers: readonly MethodHandler<any>[],
  hooks: Hooks,
  onError: (error: unknown, request: JsonRpcRequest) => void = () => undefined,
): Middleware {
  const middlewareByMethod = new Map<string, Middleware>();
  for (const { methodNames, hookNames, implementation } of handlers) {
    const missing = Object.keys(hookNames).find((name) => !(name in hooks));
    if (missing) throw new Error(`The hook "${missing}" is missing`);
    const own = Object.fromEntries(Object.entries(hooks).filter(([name]) => Object.hasOwn(hookNames, name)));
    for (const name of methodNames) {
      middlewareByMethod.set(name, async (request, response, next, end) => {
        try {
          await implementation(request, response, next, end, own);
        } catch (error) {
          onError(error, request);
          end(error ?? rpcErrors.internal());
        }
      });
    }
  }
  return createScaffoldMiddleware(Object.fromEntries(middlewareByMethod));
}
