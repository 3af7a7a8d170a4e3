import type { JsonRpcFailure, Middleware } from '@nembra/json-rpc-engine';
import { errorCodes, rpcErrors } from '@nembra/primitives';
import { redactSecrets, redactWhereabouts } from '@nembra/redaction';
import { trackErrorAsAnalytics } from '~/core/Analytics';
import { MESSAGE_TYPE, TYPED_DATA_METHODS, UNSUPPORTED_RPC_METHODS } from '~/core/RPCMethods';
import { AppLogger, DevLogger } from '~/util/logger';
import { TraceName, trace } from '~/util/trace';

/** Sets the origin of the request, whatever the request claims. */
export function createOriginMiddleware({ origin }: { origin: string }): Middleware {
  return (request, _response, next) => {
    request.origin = origin;
    request.params ??= [];
    next();
  };
}

/** Logs each request's method and reports failures. Only development builds also log the contents. */
export function createLoggerMiddleware({ origin }: { origin: string }): Middleware {
  return (request, response, next) =>
    next((proceed) => {
      const { error } = response;
      try {
        if (error) void reportFailure(error);
        if (!request.isNembraInternal) {
          AppLogger.log(`RPC (${origin}):`, { method: request.method, key: request.key, errorCode: error?.code });
          // Moxel requests are not logged, since their answers can hold keys.
          if (!request.method.startsWith('moxel_')) DevLogger.log('RPC', request.params, '->', response);
        }
      } finally {
        proceed();
      }
    });
}

export function containsUserRejectedError(message: unknown, code?: unknown): boolean {
  if (typeof message !== 'string' || !message) return false;
  const text = message.toLowerCase();
  const isSaid = ['user rejected', 'user denied', 'user cancelled'].some((words) => text.includes(words));
  return isSaid || code === errorCodes.provider.userRejectedRequest;
}

/** Starts the traces that the methods for signing end. */
export function createTracingMiddleware(): Middleware {
  const traced = [...TYPED_DATA_METHODS, MESSAGE_TYPE.PERSONAL_SIGN];
  return (request, _response, next) => {
    if (traced.includes(request.method)) {
      const { key: id } = request;
      request.traceContext = trace({ name: TraceName.Signature, id });
      trace({ name: TraceName.Middleware, id, parentContext: request.traceContext });
    }
    next();
  };
}

export function createUnsupportedMethodMiddleware(methods: ReadonlySet<string> = UNSUPPORTED_RPC_METHODS): Middleware {
  return ({ method }, _response, next, end) => {
    if (methods.has(method)) end(rpcErrors.methodNotSupported());
    else next();
  };
}

const LONGEST_REPORT = 300;

function reportFailure({ code, message, data }: JsonRpcFailure): Promise<void> {
  const isRefusal = containsUserRejectedError(message, code);
  const detail = (data as { message?: unknown } | undefined)?.message;
  const text = isRefusal ? message : (detail ?? message) || 'Unknown RPC error';
  const type = isRefusal ? 'Error in RPC response: User rejected' : 'Error in RPC response';
  // A page can make its error as long as its request, so only the beginning is reported.
  const start = String(text).slice(0, LONGEST_REPORT);
  return trackErrorAsAnalytics(type, String(redactWhereabouts(String(redactSecrets(start)))));
}
