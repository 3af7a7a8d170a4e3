import type { Middleware } from './middleware';
import type { RpcDataSource } from './RpcDataSource';

/** Reads from the nodes the chains that failed in earlier sources. */
export class RpcFallbackMiddleware {
  readonly #rpc: RpcDataSource;

  constructor(rpc: RpcDataSource) {
    this.#rpc = rpc;
  }

  readonly assetsMiddleware: Middleware = ({ request, response }, next) => {
    const chainIds = request.chainIds.filter((chainId) => response.errors?.[chainId] !== undefined);
    return this.#rpc.assetsMiddleware({ request: { ...request, chainIds }, response }, next);
  };
}
