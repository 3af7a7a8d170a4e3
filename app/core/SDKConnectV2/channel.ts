/*
 * Owns the one registry of connections and offers it to the app as a remote channel. The registry
 * is created on demand and bound to the running Engine's messenger; listing and disconnecting use
 * it only if it exists.
 */
import { KeyManager } from '@nembra/mobile-wallet-protocol';
import { EngineHolder } from '~/core/Engine/holder';
import { eraseRelay, hasRelay, openRelay } from '~/core/RelaySessions';
import { type RemoteChannel, RemoteTransport } from '~/core/RemoteConnections';
import { buildSettings } from '~/platform/build-settings';
import { ConnectionRegistry } from './ConnectionRegistry';
import { ConnectionStore } from './ConnectionStore';
import { CONNECTIONS_KEY, RELAY_NAME } from './constants';
import { HostApplicationAdapter } from './HostApplicationAdapter';

let registry: ConnectionRegistry | undefined;
/** The messenger of the Engine to which the registry's bridges belong. */
let messenger: unknown;

/** Returns the only registry. It is created at the first use, and again after the wallet was erased. */
export function getSdkConnectV2Registry(): ConnectionRegistry {
  const url = buildSettings.connectRelayUrl;
  // A new Engine brings another messenger, so a registry tied to the former one is closed and
  // replaced. While no Engine runs, the existing registry is kept.
  if (registry && EngineHolder.isRunning && messenger !== EngineHolder.controllerMessenger) {
    registry.close();
    registry = undefined;
  }
  if (EngineHolder.isRunning) messenger = EngineHolder.controllerMessenger;
  registry ??= new ConnectionRegistry(
    url,
    new KeyManager(),
    new HostApplicationAdapter(),
    new ConnectionStore(CONNECTIONS_KEY, async () => (await openRelay({ name: RELAY_NAME, url })).store),
  );
  return registry;
}

export const sdkConnectV2Channel: RemoteChannel = {
  transport: RemoteTransport.QXConnect,
  async start() {
    // With neither a registry nor a stored relay there is nothing to restore, so none is created.
    if (registry || (await hasRelay(RELAY_NAME))) await getSdkConnectV2Registry().ready;
  },
  list: () =>
    [...(registry?.connections.values() ?? [])].map(({ id, info }) => ({
      id,
      subject: id,
      claim: info.metadata.dapp,
      connectedAt: info.connectedAt,
    })),
  async disconnect(id) {
    await registry?.disconnect(id);
  },
  async reset() {
    const ending = registry;
    // Cleared before the waiting starts, so that a call in the meantime gets a new registry and
    // not the ending one. The relay is erased only after `end` has resolved.
    registry = undefined;
    await eraseRelay(RELAY_NAME, await ending?.end());
  },
};
