import {
  type KeyManagerLike,
  type SessionKeyValueStore,
  SessionStore,
  WalletClient,
  WebSocketTransport,
} from '@nembra/mobile-wallet-protocol';

export type QrSyncSession = {
  sessionId: string;
  client: WalletClient;
  /** Ends the session, and releases the relay once it has received the final message. */
  end(): Promise<void>;
};

/**
 * The phone's side of one sync. Everything is kept in memory: with a stored session key, the message with all the
 * wallet's secrets could be decrypted later. If the app is killed, the code has to be scanned again.
 */
export async function createQrSyncWalletClient({
  sessionId,
  keyManager,
  relayUrl,
}: {
  sessionId: string;
  keyManager: KeyManagerLike;
  relayUrl: string;
}): Promise<QrSyncSession> {
  const texts = new Map<string, string>();
  const transport = await WebSocketTransport.create({
    url: relayUrl,
    kvstore: openStore(texts, `qr-sync/transport/${sessionId}`),
    useSharedConnection: true,
  });
  const sessionstore = await SessionStore.create(openStore(texts, `qr-sync/session-store/${sessionId}`));
  const client = new WalletClient({ transport, sessionstore, keymanager: keyManager });
  return {
    sessionId,
    client,
    async end() {
      const { told } = await client.disconnect();
      texts.clear();
      told.finally(() => transport.destroy()).catch(() => undefined);
    },
  };
}

function openStore(texts: Map<string, string>, prefix: string): SessionKeyValueStore {
  return {
    get: async (key) => texts.get(prefix + key),
    set: async (key, text) => void texts.set(prefix + key, text),
    delete: async (key) => void texts.delete(prefix + key),
  };
}
