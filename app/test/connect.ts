import { createTestClient, http, publicActions, walletActions } from 'viem';
import { worldUrl } from './worldUrl';

/** Connects a test in a browser to a local chain. On Node there is `connectToChain` of `local-world`. */
export const connect = (chainId: number) =>
  createTestClient({
    mode: 'anvil',
    transport: http(`${worldUrl}/control/chains/${chainId}`),
    cacheTime: 0,
    pollingInterval: 50,
  })
    .extend(publicActions)
    .extend(walletActions);
