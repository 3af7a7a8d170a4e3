/*
 * Connects the page to a wallet on another device through the local WalletConnect relay. The
 * pairing code is shown for the user to copy, and once the wallet approves, the client is wrapped
 * as a provider and announced the way browser wallets are. The page can then discover it like any
 * other.
 */
import UniversalProvider from '@walletconnect/universal-provider';
import { announceProvider, type EIP1193Provider } from 'mipd';
import { act, byId, CHAIN_NAMES, type Provider, show } from './session';

const WORLD_URL = document.documentElement.dataset.world ?? '';
const CHAINS = [1, 42161];
/**
 * Session methods go to the wallet; other calls, such as eth_getBalance, go to the URLs in rpcMap.
 */
const METHODS = [
  'eth_sendTransaction',
  'eth_signTypedData_v4',
  'personal_sign',
  'wallet_addEthereumChain',
  'wallet_getCallsStatus',
  'wallet_sendCalls',
  'wallet_switchEthereumChain',
  'wallet_watchAsset',
];

/** Storage in memory: each visit is a new dapp, because the local relay forgets the last one. */
function createMemory() {
  const items = new Map<string, unknown>();
  return {
    getKeys: async () => [...items.keys()],
    getEntries: async <Item>() => [...items] as [string, Item][],
    getItem: async <Item>(key: string) => items.get(key) as Item | undefined,
    setItem: async (key: string, item: unknown) => void items.set(key, item),
    removeItem: async (key: string) => void items.delete(key),
  };
}

/**
 * The button is appended after show, so that it joins the outcome already drawn.
 */
function showCode(code: string): void {
  show('waiting', 'Paste this code into the scanner of your wallet', code);
  const copy = Object.assign(document.createElement('button'), { textContent: 'Copy the code' });
  copy.onclick = () => navigator.clipboard.writeText(code);
  byId('outcome').append(copy);
}

/** Connects a wallet on another device, which the page then uses like one in its own browser. */
async function connect() {
  // Replacing only the leading "http" turns http into ws and https into wss.
  const client = await UniversalProvider.init({
    projectId: 'dapp',
    relayUrl: `${WORLD_URL.replace(/^http/, 'ws')}/walletconnect`,
    logger: 'silent',
    telemetryEnabled: false,
    storage: createMemory(),
    metadata: { name: document.title, description: 'A dapp to try', url: location.origin, icons: [] },
  });
  // The code arrives while connect is still waiting for the wallet's approval, so the listener has
  // to be registered first.
  client.on('display_uri', showCode);
  await client.connect({
    optionalNamespaces: {
      eip155: {
        chains: CHAINS.map((id) => `eip155:${id}`),
        methods: METHODS,
        events: ['accountsChanged', 'chainChanged'],
        rpcMap: Object.fromEntries(CHAINS.map((id) => [id, `${WORLD_URL}/chains/${id}`])),
      },
    },
  });
  // The wallet has disconnected: reload, so that the page looks for one again.
  client.on('session_delete', () => location.reload());
  // Revoking permissions is handled here by ending the session and reloading the page; other
  // requests pass through to the client.
  const provider: Provider = {
    async request(request) {
      if (request.method !== 'wallet_revokePermissions') return client.request(request as { method: string });
      await client.disconnect();
      location.reload();
      return null;
    },
    on: (event, listener) => client.on(event, listener),
  };
  // Announcing comes last, when the session exists and the provider can answer requests.
  announceProvider({
    info: {
      uuid: crypto.randomUUID(),
      name: 'a wallet elsewhere',
      icon: 'data:image/svg+xml,',
      rdns: 'localhost.elsewhere',
    },
    provider: provider as unknown as EIP1193Provider,
  });
  return { title: 'Connected', detail: CHAIN_NAMES[CHAINS[0] ?? 1] };
}

void act('WalletConnect', connect);
