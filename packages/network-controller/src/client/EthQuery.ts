import type { NodeRequest, Provider } from '../types';

export type JsonRpcCallback = (error: unknown, result?: unknown) => void;

/** Sends requests through a provider, with a promise or a callback. */
export class EthQuery implements Provider {
  readonly #provider: Provider;

  constructor(provider: Provider) {
    this.#provider = provider;
  }

  request<Result = unknown>(request: NodeRequest): Promise<Result> {
    return this.#provider.request<Result>(request);
  }

  sendAsync(request: NodeRequest, callback: JsonRpcCallback): void {
    this.#provider.request(request).then(
      (result) => callback(null, result),
      (error) => callback(error),
    );
  }
}

/**
 * Sends one request. The method may be given without its prefix: "getTransactionReceipt" is
 * "eth_getTransactionReceipt".
 */
export function query<Result = unknown>(ethQuery: Provider, method: string, params: unknown[] = []): Promise<Result> {
  return ethQuery.request<Result>({ method: method.includes('_') ? method : `eth_${method}`, params });
}
