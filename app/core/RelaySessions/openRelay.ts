import { KeyManager, SessionStore, WebSocketTransport } from '@nembra/mobile-wallet-protocol';
import { openSecretStore, RequestJournal, type SecretStore } from '~/core/RemoteConnections';

/** All that the sessions of one channel share. */
export type Relay = {
  keymanager: KeyManager;
  transport: WebSocketTransport;
  sessionstore: SessionStore;
  requests: RequestJournal;
  /** Keeps what the channel itself has to remember. */
  store: SecretStore;
};

export type RelayOptions = { /** Of the encrypted file. */ name: string; url: string };

/** What is still on its way when the wallet is erased, such as word of the end, has this long. */
const FAREWELL_MS = 2000;

const stores = new Map<string, SecretStore>();
const relays = new Map<string, Promise<Relay>>();

/** Whether the channel has anything stored. Whoever has never used it loads nothing for it. */
export const hasRelay = async (name: string): Promise<boolean> => (await getStore(name).getKeys()).length > 0;

/** Reads the channel's file; the line opens when there is something to say or to hear. */
export function openRelay(options: RelayOptions): Promise<Relay> {
  const known = relays.get(options.name);
  if (known) return known;
  const relay = create(options);
  relays.set(options.name, relay);
  // The next attempt may find the storage in order.
  relay.catch(() => relays.delete(options.name));
  return relay;
}

/** Ends the line and erases the file with its keys, also where nothing has been opened. `told` is waited for briefly. */
export async function eraseRelay(name: string, told: Promise<unknown>[] = []): Promise<void> {
  const opened = relays.get(name);
  const store = getStore(name);
  relays.delete(name);
  stores.delete(name);
  const limit = new Promise((resolve) => setTimeout(resolve, FAREWELL_MS));
  if (told.length > 0) await Promise.race([Promise.allSettled(told), limit]);
  const relay = await opened?.catch(() => undefined);
  await relay?.transport.destroy().catch(() => undefined);
  await store.erase();
}

function getStore(name: string): SecretStore {
  const store = stores.get(name) ?? openSecretStore(name);
  stores.set(name, store);
  return store;
}

async function create({ name, url }: RelayOptions): Promise<Relay> {
  const store = getStore(name);
  const [transport, sessionstore] = await Promise.all([
    WebSocketTransport.create({ url, kvstore: cornerOf(store, 'transport/'), useSharedConnection: true }),
    SessionStore.create(cornerOf(store, 'session-store/')),
  ]);
  return { keymanager: new KeyManager(), transport, sessionstore, requests: new RequestJournal(store), store };
}

function cornerOf(store: SecretStore, prefix: string) {
  return {
    get: (key: string) => store.getItem<string>(prefix + key),
    set: (key: string, value: string) => store.setItem(prefix + key, value),
    delete: (key: string) => store.removeItem(prefix + key),
  };
}
