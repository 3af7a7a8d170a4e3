import type { Provider } from '@nembra/network-controller';
import type { Hex } from '@nembra/primitives';

/** The two requests that reading assets needs. The results are unchecked. */
export type NodeReader = {
  /** Without `to`, the data is run as code. */
  call(call: { to?: Hex; data: Hex }): Promise<unknown>;
  getBalance(address: Hex): Promise<unknown>;
};

export function createNodeReader(provider: Provider): NodeReader {
  return {
    call: (call) => provider.request({ method: 'eth_call', params: [call, 'latest'] }),
    getBalance: (address) => provider.request({ method: 'eth_getBalance', params: [address, 'latest'] }),
  };
}
