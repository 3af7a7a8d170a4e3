import { SignClient } from '@walletconnect/sign-client';
import type { PlayChannel } from './types';

const CHAIN = 'eip155:1';

export const playWalletConnect: PlayChannel = async ({ worldUrl }) => {
  const client = await SignClient.init({
    projectId: 'dapp',
    relayUrl: `${worldUrl.replace(/^http/, 'ws')}/walletconnect`,
    logger: 'silent',
    telemetryEnabled: false,
    // Each run is another dapp.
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
  return {
    link: uri,
    connected: approval().then(({ topic, namespaces }) => ({
      accounts: namespaces.eip155?.accounts.map((account) => account.split(':')[2] ?? '') ?? [],
      request: (request) => client.request({ topic, chainId: CHAIN, request }),
      disconnect: () => client.disconnect({ topic, reason: { code: 6000, message: 'User disconnected.' } }),
    })),
    stop: () => client.core.relayer.transportClose(),
  };
};
