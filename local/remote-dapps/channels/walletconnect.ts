/*
 * Pairs with a wallet over the relay of the local world and returns the pairing link at once; the
 * approval later turns the session into accounts and a request function.
 */
import { SignClient } from '@walletconnect/sign-client';
import type { PlayChannel } from './types';

const CHAIN = 'eip155:1';

export const playWalletConnect: PlayChannel = async ({ worldUrl }) => {
  const client = await SignClient.init({
    projectId: 'dapp',
    relayUrl: `${worldUrl.replace(/^http/, 'ws')}/walletconnect`,
    logger: 'silent',
    telemetryEnabled: false,
    // Keep the storage in memory: each run is a new dapp.
    storageOptions: { database: ':memory:' },
    metadata: { name: 'Harbor Market', description: 'A dapp in a terminal', url: 'https://harbor.example', icons: [] },
  });
  const { uri = '', approval } = await client.connect({
    optionalNamespaces: {
      eip155: {
        chains: [CHAIN],
        methods: ['personal_sign', 'eth_sendTransaction'],
        events: ['accountsChanged', 'chainChanged'],
      },
    },
  });
  /** Rejects when the session ends: a request at that moment would wait for an answer that never comes. */
  const ended = new Promise<never>((_, fail) => {
    client.on('session_delete', () => fail(new Error('The wallet has ended the connection')));
  });
  // Marks the rejection as handled, so a session that ends with no request under way raises no
  // unhandled rejection; the races below still see it.
  ended.catch(() => undefined);
  // An account such as eip155:1:0xabc is split at its colons and gives 0xabc; a session without
  // that namespace gives an empty list.
  return {
    link: uri,
    connected: approval().then(({ topic, namespaces }) => ({
      accounts: namespaces.eip155?.accounts.map((account) => account.split(':')[2] ?? '') ?? [],
      request: (request) => Promise.race([client.request({ topic, chainId: CHAIN, request }), ended]),
      disconnect: () => client.disconnect({ topic, reason: { code: 6000, message: 'User disconnected.' } }),
    })),
    stop: () => client.core.relayer.transportClose(),
  };
};
