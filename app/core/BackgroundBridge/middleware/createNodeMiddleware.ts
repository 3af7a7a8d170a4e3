import { unrestrictedMethods } from '@nembra/caip25';
import type { Middleware } from '@nembra/json-rpc-engine';
import { EngineHolder } from '~/core/Engine/holder';

/**
 * Forwards reads, filters and signed transactions to the node of the request's network. Nothing else is sent to a
 * node.
 */
export function createNodeMiddleware(): Middleware {
  return async ({ method, params, networkClientId = '' }, response, next, end) => {
    if (!unrestrictedMethods.includes(method)) return next();
    const { pageProvider } = EngineHolder.context.NetworkController.getNetworkClientById(networkClientId);
    response.result = await pageProvider.request({ method, params });
    return end();
  };
}
