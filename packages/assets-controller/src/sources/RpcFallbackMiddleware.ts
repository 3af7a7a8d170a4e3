import type { Middleware } from './middleware';
import type { RpcDataSource } from './RpcDataSource';

/** Lets the nodes answer the chains that a response has failed on. */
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
