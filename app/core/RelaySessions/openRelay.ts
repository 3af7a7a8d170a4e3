import { KeyManager, SessionStore, WebSocketTransport } from '@nembra/mobile-wallet-protocol';
import { openSecretStore, RequestJournal, type SecretStore } from '~/core/RemoteConnections';

/** The objects that all sessions of one channel share. */
export type Relay = {
  keymanager: KeyManager;
  transport: WebSocketTransport;
  sessionstore: SessionStore;
  requests: RequestJournal;
  /** Stores the channel's own data. */
  store: SecretStore;
};

export type RelayOptions = { /** The name of the encrypted file. */ name: string; url: string };

/** Pending messages, such as the notice that a session has ended, have this long when the wallet is erased. */
const FAREWELL_MS = 2000;

const stores = new Map<string, SecretStore>();
const relays = new Map<string, Promise<Relay>>();

/** Whether the channel has any stored data. Without it, nothing of the channel is loaded. */
export const hasRelay = async (name: string): Promise<boolean> => (await getStore(name).getKeys()).length > 0;

/** Reads the channel's file. The connection opens with the first message. */
export function openRelay(options: RelayOptions): Promise<Relay> {
  const known = relays.get(options.name);
  if (known) return known;
  const relay = create(options);
  relays.set(options.name, relay);
  // The storage may work at the next attempt.
  relay.catch(() => relays.delete(options.name));
  return relay;
}

/**
 * Ends the connection and erases the file with its keys, even if nothing was opened. Waits briefly for the messages in
 * `told`.
 */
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
