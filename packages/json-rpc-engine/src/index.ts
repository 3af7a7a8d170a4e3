/** Passes a JSON-RPC request through a list of middleware until one answers. */

export { createEngineStream, createStreamMiddleware, isId } from './engineStreams';
export { toFailure } from './errors';
export { JsonRpcEngine } from './JsonRpcEngine';
export { asV2Middleware, JsonRpcEngineV2 } from './JsonRpcEngineV2';
export {
  createAsyncMiddleware,
  createMethodMiddleware,
  createScaffoldMiddleware,
  type MethodHandler,
} from './middleware';
export { ObjectStream, type ObjectStreamOptions, pipeline } from './ObjectStream';
export { type Multiplexer, setupMultiplex } from './setupMultiplex';
export type {
  End,
  JsonRpcFailure,
  JsonRpcId,
  JsonRpcMessage,
  JsonRpcNotification,
  JsonRpcRequest,
  JsonRpcResponse,
  Middleware,
  MiddlewareV2,
  Next,
  PendingResponse,
  ReturnHandler,
} from './types';
