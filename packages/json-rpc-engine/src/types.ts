import type { TraceSpan } from '@nembra/controller-host';
import type { Json } from '@nembra/primitives';

export type JsonRpcId = number | string;

/** What the sender chooses. */
export type JsonRpcMessage = { id?: JsonRpcId; jsonrpc: '2.0'; method: string; params?: unknown };

/** A request on its way through an engine. All beyond the message itself is added by middleware, never by the sender. */
export type JsonRpcRequest = JsonRpcMessage & {
  origin?: string;
  /** The client of the network on which the request runs. */
  networkClientId?: string;
  traceContext?: TraceSpan;
  /** Names the request among those of all connections. */
  key?: string;
  /** Aborted when the connection ends. */
  signal?: AbortSignal;
  /** Ties what waits for the user under this name to the request: it goes when the connection ends. */
  claim?(name: string): void;
  /** Fails when a question of this type would not be shown to the user. */
  checkMayAsk?(type: string): void;
  /** Counts the request as refused, where the user has been told something in place of a question. */
  noteRefusal?(): void;
  /** Takes back every payment that the connection has asked for, also what is still being prepared. */
  withdrawPayments?(): void;
  /** Made by the page's provider itself. */
  isNembraInternal?: boolean;
};

export type JsonRpcFailure = { code: number; message: string; data?: Json };
export type JsonRpcResponse = { id: JsonRpcId; jsonrpc: '2.0' } & (
  | { result: unknown; error?: undefined }
  | { result?: undefined; error: JsonRpcFailure }
);
export type JsonRpcNotification = { method: string; params?: unknown };

/** The answer in the making. */
export type PendingResponse = { id?: JsonRpcId; jsonrpc: '2.0'; result?: unknown; error?: JsonRpcFailure };

/** Runs once a later middleware has answered. It must call `proceed` for the answer to go on. */
export type ReturnHandler = (proceed: (error?: unknown) => void) => unknown;
export type Next = (returnHandler?: ReturnHandler) => void;
export type End = (error?: unknown) => void;

/**
 * Passes a request on with `next`, or finishes it with `end`: with the response as it is, or with an error. One that
 * throws, or whose promise fails, finishes it with that error.
 */
export type Middleware = (request: JsonRpcRequest, response: PendingResponse, next: Next, end: End) => unknown;

/** The form whose middlewares return the result, or throw. */
export type MiddlewareV2 = (call: {
  request: JsonRpcRequest;
  next: (request?: JsonRpcRequest) => Promise<unknown>;
}) => unknown;
