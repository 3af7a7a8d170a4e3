import { errorCodes, isObject, JsonRpcError, rpcErrors } from '@nembra/primitives';
import { toFailure } from './errors';
import { ObjectStream } from './ObjectStream';
import type {
  JsonRpcId,
  JsonRpcMessage,
  JsonRpcNotification,
  JsonRpcRequest,
  JsonRpcResponse,
  Middleware,
} from './types';

type StreamedEngine = {
  respond(request: JsonRpcRequest & { id: JsonRpcId }): Promise<JsonRpcResponse>;
  on?(event: 'notification', listener: (notification: JsonRpcNotification) => void): void;
  removeListener?(event: 'notification', listener: (notification: JsonRpcNotification) => void): void;
};

/**
 * Connects a stream to an engine. Only the four standard fields of a message reach the engine, so that a client
 * cannot set the fields that middleware adds. A message without an id could not be answered, so it is ignored.
 */
export function createEngineStream({ engine }: { engine: StreamedEngine }): ObjectStream {
  const tell = (notification: JsonRpcNotification) => stream.push({ jsonrpc: '2.0', ...notification });
  const stream = new ObjectStream({
    write(message, push) {
      if (!isObject(message) || !isId(message.id)) return;
      const { id } = message;
      const request = readRequest(message);
      if (!request) {
        push({ id, jsonrpc: '2.0', error: toFailure(rpcErrors.invalidRequest()) });
        return;
      }
      engine.respond({ ...request, id }).then(push, (error) => stream.destroy(error));
    },
    destroy: () => engine.removeListener?.('notification', tell),
  });
  engine.on?.('notification', tell);
  return stream;
}

const LONGEST_ID = 256;
const LONGEST_METHOD = 256;

export function isId(value: unknown): value is JsonRpcId {
  return typeof value === 'string' ? value.length <= LONGEST_ID : Number.isFinite(value);
}

function readRequest({ method, params }: Record<string, unknown>): JsonRpcMessage | undefined {
  if (typeof method !== 'string' || !method || method.length > LONGEST_METHOD) return undefined;
  if (params === undefined || params === null) return { jsonrpc: '2.0', method };
  return isObject(params) ? { jsonrpc: '2.0', method, params } : undefined;
}

/** A middleware that sends its requests over a stream, and answers them with the responses from it. */
export function createStreamMiddleware(): { stream: ObjectStream; middleware: Middleware } {
  const waiting = new Map<JsonRpcId, (answer: Pick<JsonRpcResponse, 'result' | 'error'>) => void>();
  let lastId = 0;
  const stream = new ObjectStream({
    write(message) {
      if (!isObject(message) || !isId(message.id)) return;
      waiting.get(message.id)?.(message as JsonRpcResponse);
      waiting.delete(message.id);
    },
    destroy() {
      const error = toFailure(rpcErrors.internal('The connection has ended.'));
      for (const answer of waiting.values()) answer({ error });
      waiting.clear();
    },
  });
  const middleware: Middleware = ({ method, params }, response, _next, end) => {
    if (stream.isDestroyed) throw rpcErrors.internal('The connection has ended.');
    // Replaces the senders' ids, since two senders may use the same one.
    lastId += 1;
    const id = lastId;
    waiting.set(id, ({ result, error }) => {
      response.result = result;
      end(error && new JsonRpcError(error.code ?? errorCodes.rpc.internal, error.message, error.data));
    });
    stream.push({ id, jsonrpc: '2.0', method, params });
  };
  return { stream, middleware };
}
