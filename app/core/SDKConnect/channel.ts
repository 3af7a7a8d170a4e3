/*
 * Exposes the SDK connections as one remote channel that can be started, listed, disconnected and
 * reset. A start builds the instance only if the store has connections to load, while the other
 * operations use whatever instance the holder has and manage without one. Bridges belong to one
 * Engine messenger, so a start under another messenger unmounts the instance before initialising
 * it.
 */
import { resetApprovedHosts, resetConnections, resetDappConnections } from '~/actions/sdk';
import { EngineHolder } from '~/core/Engine/holder';
import { eraseRelay } from '~/core/RelaySessions';
import { type RemoteChannel, type RemoteConnection, RemoteTransport } from '~/core/RemoteConnections';
import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import type { OriginatorInfo } from '~/reducers/sdk';
import { RELAY_NAME } from './constants';
import { getSDKConnect, holdSDKConnect } from './holder';
import { SDKConnect } from './SDKConnect';

/** The messenger of the Engine to which the channels' bridges belong. */
let messenger: unknown;

/** Returns the instance after it has loaded all stored connections. */
export async function startSDKConnect(): Promise<SDKConnect> {
  const instance = SDKConnect.getInstance();
  // The variable is still undefined at the first start, so a messenger that is already set leads
  // to an unmount then too.
  if (messenger !== EngineHolder.controllerMessenger) await instance.unmount();
  // Set only after the unmount has succeeded; if that rejects, the next start tries it again.
  messenger = EngineHolder.controllerMessenger;
  await instance.init({ navigation: NavigationHolder.navigation, context: 'startSDKConnect' });
  return instance;
}

/** The channel for apps of the first protocol version, over the relay and by links. */
export const sdkConnectChannel: RemoteChannel = {
  transport: RemoteTransport.SDKv1,
  async start() {
    const { connections, dappConnections } = ReduxService.store.getState().sdk;
    if (Object.keys(connections).length + Object.keys(dappConnections).length > 0) await startSDKConnect();
  },
  list() {
    const { connections, dappConnections } = getSDKConnect()?.state ?? {};
    return [
      ...Object.values(connections ?? {}).map(({ id, originatorInfo, connectedAt }) =>
        toConnection(id, originatorInfo, connectedAt),
      ),
      ...Object.values(dappConnections ?? {}).map(({ id, originatorInfo, lastAuthorized }) =>
        toConnection(id, originatorInfo, lastAuthorized),
      ),
    ];
  },
  async disconnect(id) {
    await getSDKConnect()?.removeChannel({ channelId: id });
  },
  async reset() {
    const instance = getSDKConnect();
    const { connections = {}, dappConnections = {} } = instance?.state ?? {};
    const ids = [...Object.keys(connections), ...Object.keys(dappConnections)];
    // One removal that fails must not stop the others, so the results are collected instead of
    // thrown.
    const farewells = await Promise.allSettled(ids.map((channelId) => instance?.removeChannel({ channelId })));
    await instance?.unmount();
    holdSDKConnect(undefined);
    const { dispatch } = ReduxService.store;
    dispatch(resetConnections({}));
    dispatch(resetApprovedHosts({}));
    dispatch(resetDappConnections({}));
    // Only removals that succeeded with a result count: if one of three rejects and another yields
    // undefined, the list has one entry.
    await eraseRelay(
      RELAY_NAME,
      farewells.flatMap((farewell) => (farewell.status === 'fulfilled' && farewell.value ? [farewell.value.told] : [])),
    );
  },
};

/**
 * The channel id doubles as the subject, and name, address and icon are merely what the app says
 * about itself.
 */
function toConnection(id: string, info: OriginatorInfo | undefined, connectedAt: number | undefined): RemoteConnection {
  return { id, subject: id, claim: { name: info?.title, url: info?.url, icon: info?.icon }, connectedAt };
}
