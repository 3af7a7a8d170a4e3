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
  /** Ends the session, and lets go of the relay once that has heard of it. */
  end(): Promise<void>;
};

/**
 * The phone's end of one sync. All of it lies in memory: whoever found the session's key on a phone could open the message
 * that holds every secret of the wallet. A sync that a kill has ended is scanned anew.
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
