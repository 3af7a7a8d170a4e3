import type { TraceSpan } from '@nembra/controller-host';
import type { Json } from '@nembra/primitives';

export type JsonRpcId = number | string;

/** The fields that the sender sets. */
export type JsonRpcMessage = { id?: JsonRpcId; jsonrpc: '2.0'; method: string; params?: unknown };

/** A request in an engine. The additional fields are set by middleware, never by the sender. */
export type JsonRpcRequest = JsonRpcMessage & {
  origin?: string;
  /** The network client that handles the request. */
  networkClientId?: string;
  traceContext?: TraceSpan;
  /** Identifies the request among those of all connections. */
  key?: string;
  /** Aborted when the connection ends. */
  signal?: AbortSignal;
  /** Links an approval request of this id to the JSON-RPC request, so that it is removed when the connection ends. */
  claim?(name: string): void;
  /** Throws when an approval request of this type would not be shown to the user. */
  checkMayAsk?(type: string): void;
  /** Counts the request as refused when the user was shown a message instead of an approval request. */
  noteRefusal?(): void;
  /** The page's provider itself made the request. */
  isNembraInternal?: boolean;
};

export type JsonRpcFailure = { code: number; message: string; data?: Json };
export type JsonRpcResponse = { id: JsonRpcId; jsonrpc: '2.0' } & (
  | { result: unknown; error?: undefined }
  | { result?: undefined; error: JsonRpcFailure }
);
export type JsonRpcNotification = { method: string; params?: unknown };

/** The response while it is being built. */
export type PendingResponse = { id?: JsonRpcId; jsonrpc: '2.0'; result?: unknown; error?: JsonRpcFailure };

/** Runs after a later middleware has answered. It must call `proceed`, or the response is never sent. */
export type ReturnHandler = (proceed: (error?: unknown) => void) => unknown;
export type Next = (returnHandler?: ReturnHandler) => void;
export type End = (error?: unknown) => void;

/**
 * Passes a request on with `next`, or ends it with `end`, with or without an error. If it throws or rejects, the
 * request ends with that error.
 */
export type Middleware = (request: JsonRpcRequest, response: PendingResponse, next: Next, end: End) => unknown;

/** A middleware that returns the result, or throws. */
export type MiddlewareV2 = (call: {
  request: JsonRpcRequest;
  next: (request?: JsonRpcRequest) => Promise<unknown>;
}) => unknown;
