import { EngineHolder } from '~/core/Engine/holder';
import type { AdapterRequest } from './types';

type MoxelCall = Omit<AdapterRequest, 'method' | 'params'> & { request: { method: string; params?: unknown } };

/** Calls the Moxel that serves the request's chain. */
export function createMoxelCaller(): (call: MoxelCall) => Promise<unknown> {
  return async ({ requestId, request: { method, params }, ...routed }) => {
    const call = EngineHolder.controllerMessenger.call as unknown as (action: string, details: object) => unknown;
    return call.call(EngineHolder.controllerMessenger, 'MultichainRoutingService:handleRequest', {
      ...routed,
      request: { jsonrpc: '2.0', id: requestId, method, ...(params !== undefined && { params }) },
    });
  };
}
