/*
 * Builds errors with fixed numeric codes and recognises two kinds of failure in errors from
 * elsewhere. The code table feeds `errorOf`, which turns each code and its standard message into a
 * factory, and the factories return a `JsonRpcError` for the caller to throw or send. The two
 * checks at the end read only the code or message of a value, so they also work on plain objects.
 */
import type { Json } from './json';

export const errorCodes = {
  rpc: {
    invalidInput: -32000,
    resourceNotFound: -32001,
    resourceUnavailable: -32002,
    transactionRejected: -32003,
    methodNotSupported: -32004,
    limitExceeded: -32005,
    parse: -32700,
    invalidRequest: -32600,
    methodNotFound: -32601,
    invalidParams: -32602,
    internal: -32603,
  },
  provider: {
    userRejectedRequest: 4001,
    unauthorized: 4100,
    unsupportedMethod: 4200,
    disconnected: 4900,
    chainDisconnected: 4901,
  },
} as const;

/** What nodes return for a reverted call. */
const REVERT_CODE = 3;

/** An error for a dapp, whose code tells it what happened. */
export class JsonRpcError extends Error {
  override readonly name = 'JsonRpcError';

  constructor(
    readonly code: number,
    message: string,
    readonly data?: Json,
  ) {
    super(message);
  }

  /** The form that is sent to the dapp, without the stack. */
  toJSON(): { code: number; message: string; data?: Json } {
    const { code, message, data } = this;
    // Only undefined leaves the key out: data of null is still sent as null.
    return data === undefined ? { code, message } : { code, message, data };
  }
}

export type JsonRpcErrorOptions = string | { message?: string; data?: Json };

/**
 * These calls run while the module loads, which works because `errorOf` is a hoisted function
 * declaration; as a `const` below them it would throw.
 */
export const rpcErrors = {
  parse: errorOf(errorCodes.rpc.parse, 'Invalid JSON was received by the server.'),
  invalidRequest: errorOf(errorCodes.rpc.invalidRequest, 'The JSON sent is not a valid Request object.'),
  methodNotFound: errorOf(errorCodes.rpc.methodNotFound, 'The method does not exist / is not available.'),
  invalidParams: errorOf(errorCodes.rpc.invalidParams, 'Invalid method parameter(s).'),
  internal: errorOf(errorCodes.rpc.internal, 'Internal JSON-RPC error.'),
  invalidInput: errorOf(errorCodes.rpc.invalidInput, 'Invalid input.'),
  resourceNotFound: errorOf(errorCodes.rpc.resourceNotFound, 'Resource not found.'),
  resourceUnavailable: errorOf(errorCodes.rpc.resourceUnavailable, 'Resource unavailable.'),
  transactionRejected: errorOf(errorCodes.rpc.transactionRejected, 'Transaction rejected.'),
  methodNotSupported: errorOf(errorCodes.rpc.methodNotSupported, 'Method not supported.'),
  limitExceeded: errorOf(errorCodes.rpc.limitExceeded, 'Request limit exceeded.'),
};

export const providerErrors = {
  userRejectedRequest: errorOf(errorCodes.provider.userRejectedRequest, 'User rejected the request.'),
  unauthorized: errorOf(
    errorCodes.provider.unauthorized,
    'The requested account and/or method has not been authorized by the user.',
  ),
  unsupportedMethod: errorOf(
    errorCodes.provider.unsupportedMethod,
    'The requested method is not supported by this Ethereum provider.',
  ),
  disconnected: errorOf(errorCodes.provider.disconnected, 'The provider is disconnected from all chains.'),
  chainDisconnected: errorOf(
    errorCodes.provider.chainDisconnected,
    'The provider is disconnected from the specified chain.',
  ),
};

/** Whether the error is a rejection by the user, in any error class. */
export function isUserRejection(error: unknown): boolean {
  // The comparison is strict, so a code of "4001" as a string does not count. Null and undefined
  // give false.
  return (error as { code?: unknown } | undefined)?.code === errorCodes.provider.userRejectedRequest;
}

/** Whether a contract has refused the call. False if the node could not be asked. */
export function isRevert(error: unknown): boolean {
  // `Object` turns null and undefined into an empty object, which keeps the destructuring from
  // throwing.
  const { code, message } = Object(error) as { code?: unknown; message?: unknown };
  // The message decides when the code differs: code -32000 with "execution reverted" is a revert
  // too.
  return code === REVERT_CODE || /revert/i.test(String(message));
}

function errorOf(code: number, standardMessage: string) {
  return (options: JsonRpcErrorOptions = {}): JsonRpcError => {
    // A string is short for the message alone. An absent message falls back to the standard one
    // below, but an empty string is kept, since `??` replaces only null and undefined.
    const { message, data } = typeof options === 'string' ? { message: options } : { data: undefined, ...options };
    return new JsonRpcError(code, message ?? standardMessage, data);
  };
}
