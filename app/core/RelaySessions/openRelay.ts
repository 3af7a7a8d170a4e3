import { KeyManager, SessionStore, WebSocketTransport } from '@nembra/mobile-wallet-protocol';
import { openSecretStore, type SecretStore } from '~/core/RemoteConnections';

/** All that the sessions of one channel share. */
export type Relay = {
  keymanager: KeyManager;
  transport: WebSocketTransport;
  sessionstore: SessionStore;
  /** Keeps what the channel itself has to remember. */
  store: SecretStore;
};

export type RelayOptions = { /** Of the encrypted file. */ name: string; url: string };

/** What is still on its way when the wallet is erased, such as word of the end, has this long. */
const FAREWELL_MS = 2000;

const relays = new Map<string, { store: SecretStore; relay: Promise<Relay> }>();

/** Reads the channel's file; the line opens when there is something to say or to hear. */
export function openRelay(options: RelayOptions): Promise<Relay> {
  const known = relays.get(options.name);
  if (known) return known.relay;
  const store = openSecretStore(options.name);
  const relay = create(options, store);
  relays.set(options.name, { store, relay });
  // The next attempt may find the storage in order.
  relay.catch(() => relays.delete(options.name));
  return relay;
}

/** Ends the line and erases the file with its keys, also where nothing has been opened. `told` is waited for briefly. */
export async function eraseRelay(name: string, told: Promise<unknown>[] = []): Promise<void> {
  const known = relays.get(name);
  relays.delete(name);
  const limit = new Promise((resolve) => setTimeout(resolve, FAREWELL_MS));
  if (told.length > 0) await Promise.race([Promise.allSettled(told), limit]);
  const relay = await known?.relay.catch(() => undefined);
  await relay?.transport.destroy().catch(() => undefined);
  await (known?.store ?? openSecretStore(name)).erase();
}

async function create({ url }: RelayOptions, store: SecretStore): Promise<Relay> {
  const [transport, sessionstore] = await Promise.all([
    WebSocketTransport.create({ url, kvstore: cornerOf(store, 'transport/'), useSharedConnection: true }),
    SessionStore.create(cornerOf(store, 'session-store/')),
  ]);
  return { keymanager: new KeyManager(), transport, sessionstore, store };
}

function cornerOf(store: SecretStore, prefix: string) {
  return {
    get: (key: string) => store.getItem<string>(prefix + key),
    set: (key: string, value: string) => store.setItem(prefix + key, value),
    delete: (key: string) => store.removeItem(prefix + key),
  };
}
