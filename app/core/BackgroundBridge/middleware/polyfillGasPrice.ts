import type { Middleware } from '@nembra/json-rpc-engine';
import { isObject } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';

/** Reads a transaction on an origin's network, and adds the `gasPrice` that older pages expect. */
export async function polyfillGasPrice(method: string, origin: string, params: unknown = []): Promise<unknown> {
  const provider = EngineHolder.context.SelectedNetworkController.getProviderForDomain(origin);
  const result = await provider.request({ method, params });
  if (!isObject(result) || result.gasPrice || !result.maxFeePerGas) return result;
  return { ...result, gasPrice: result.maxFeePerGas };
}

/** For pages that use the network of their origin. */
export function createGasPriceMiddleware(): Middleware {
  return async ({ method, origin = '', params }, response, next, end) => {
    if (method !== 'eth_getTransactionByHash') return next();
    response.result = await polyfillGasPrice(method, origin, params);
    return end();
  };
}
