import { openSecretStore, type RemoteChannel, RemoteTransport, type SecretStore } from '~/core/RemoteConnections';
import { WC2Manager } from './WC2Manager';
import { getClaim } from './WC2Session';

let store: SecretStore | undefined;
const getStore = (): SecretStore => {
  store ??= openSecretStore('walletconnect');
  return store;
};

/** The WalletConnect channel. Without a stored connection, it loads nothing and makes no requests. */
export const walletConnect: RemoteChannel = {
  transport: RemoteTransport.WalletConnect,
  async start() {
    if ((await getStore().getKeys()).length > 0) await startWalletConnect();
  },
  list() {
    const sessions = WC2Manager.instance?.getSessions() ?? [];
    return sessions.map((session) => ({ id: session.topic, subject: session.pairingTopic, claim: getClaim(session) }));
  },
  async disconnect(id) {
    const session = WC2Manager.instance?.getSession(id);
    if (session) await WC2Manager.instance?.removeSession(session);
  },
  async reset() {
    const erased = getStore();
    store = undefined;
    await WC2Manager.destroy();
    await erased.erase();
  },
};

/** Returns the manager, and starts it if necessary. */
export async function startWalletConnect(): Promise<WC2Manager> {
  await WC2Manager.init({ store: getStore() });
  return WC2Manager.getInstance();
}
