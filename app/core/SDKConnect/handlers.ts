/*
 * Makes the listeners for the events of a connection, each bound to its connection object. They
 * communicate through flags on that object: a disconnect clears what the ready event has set, and
 * the message handler reads the result to decide whether the user must be asked. Approval and
 * removal go through callbacks or the holder.
 */
import { isObject, type Json } from '@nembra/primitives';
import { BuildConstants } from '~/constants/BuildConstants';
import { EngineHolder } from '~/core/Engine/holder';
import { waitForKeychainUnlocked } from '~/core/RemoteConnections';
import { RouteNames } from '~/navigation/routes';
import type { OriginatorInfo } from '~/reducers/sdk';
import { AppLogger, DevLogger } from '~/util/logger';
import type { Connection } from './Connection';
import { handleConnectionMessage } from './handleConnectionMessage';
import { handleConnectionReady } from './handleConnectionReady';
import { getSDKConnect } from './holder';

const { DEEPLINKS } = BuildConstants;

export type ApproveHost = (approval: { host: string; hostname?: string }) => void;
export type UpdateOriginatorInfos = (infos: { channelId: string; originatorInfo: OriginatorInfo }) => void;

/** If the wallet is locked when an app connects, this waits for the unlock. */
export const handleClientsConnected = (connection: Connection) => async (): Promise<void> => {
  // The flag is copied before it is reset, so the log shows whether the app had left earlier.
  const { channelId, receivedDisconnect, origin } = connection;
  DevLogger.log(
    `Connection::CLIENTS_CONNECTED id=${channelId} receivedDisconnect=${receivedDisconnect} origin=${origin}`,
  );
  connection.receivedDisconnect = false;
  try {
    const keyringController = EngineHolder.context.KeyringController;
    await waitForKeychainUnlocked({ keyringController, context: 'connection::on_clients_connected' });
  } catch (error) {
    // The failure is only logged, because the ready handler waits for the unlock itself.
    AppLogger.log(error, 'Connection::CLIENTS_CONNECTED error while waiting for keychain to be unlocked');
  }
};

export const handleClientsDisconnected =
  (connection: Connection, disapprove: (channelId: string) => void) => (): void => {
    const { channelId, origin, isReady, remote } = connection;
    connection.setLoading(false);
    const isPaused = remote.isPaused();
    DevLogger.log(
      `Connection::CLIENTS_DISCONNECTED id=${channelId} paused=${isPaused} ready=${isReady} origin=${origin}`,
    );
    const isFromLink = origin === DEEPLINKS.ORIGIN_DEEPLINK;
    // A paused connection keeps its approval and its codes, since a pause does not mean that the
    // app has left.
    if (!isPaused) {
      // The page may be opened again by somebody else.
      if (!isFromLink) {
        // Zero is earlier than any current time, so the next request finds the authorization
        // expired and asks the user.
        connection.lastAuthorized = 0;
        disapprove(channelId);
      }
      // Otherwise the next ready event would approve the host without asking. A link connection
      // keeps lastAuthorized, so its approval lasts until that time.
      connection.initialConnection = false;
      connection.otps = undefined;
    }
    // An app that came by a link and left before it was ready has no session to return to.
    if (!connection.receivedClientsReady && !isPaused && isFromLink) {
      void connection.disconnect({ context: 'CLIENTS_DISCONNECTED' });
    }
    connection.receivedDisconnect = true;
    // With persistence the session outlives the absence, so the ready state and a pending approval
    // stay as they are.
    if (remote.hasRelayPersistence()) return;
    connection.isReady = false;
    // A request after the return must start a new approval rather than wait for the old one.
    connection.approvalPromise = undefined;
    connection.receivedClientsReady = false;
    DevLogger.log(`Connection::CLIENTS_DISCONNECTED id=${channelId} switch isReady ==> false`);
  };

type ReadyOptions = {
  connection: Connection;
  disapprove(channelId: string): void;
  updateOriginatorInfos: UpdateOriginatorInfos;
  approveHost: ApproveHost;
};

export const handleClientsReady =
  ({ connection, ...callbacks }: ReadyOptions) =>
  async (payload: { originatorInfo?: OriginatorInfo } = {}): Promise<void> => {
    try {
      // An app that reconnects without introducing itself again is known by the stored info; if
      // there is none either, onError is called.
      await handleConnectionReady({
        ...callbacks,
        originatorInfo: payload.originatorInfo ?? connection.originatorInfo,
        engine: EngineHolder,
        connection,
        // Ends the channel, as opposed to the catch below, which keeps the connection when, for
        // example, the wait for the unlock rejects.
        onError: (error) => {
          AppLogger.error(error, '');
          connection.setLoading(false);
          getSDKConnect()?.removeInBackground(connection.channelId);
          if (connection.trigger === 'deeplink' && connection.origin !== DEEPLINKS.ORIGIN_QR_CODE) {
            connection.navigation?.navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, {
              screen: RouteNames.SDK.RETURN_TO_DAPP_NOTIFICATION,
            } as never);
          }
        },
      });
    } catch (error) {
      DevLogger.log('Connection::CLIENTS_READY error', error);
      connection.setLoading(false);
    }
  };

export const handleClientsWaiting = (connection: Connection) => (): void => {
  DevLogger.log('handleClientsWaiting:: dapp not connected', connection.channelId);
  connection.setLoading(false);
};

export const handleReceivedMessage =
  (connection: Connection) =>
  async (message: Json, info: { expiresAt?: number } = {}): Promise<void> => {
    try {
      // Anything but an object is dropped without an answer.
      if (isObject(message)) await handleConnectionMessage({ message, info, engine: EngineHolder, connection });
    } catch (error) {
      AppLogger.error(error, 'Connection not initialized');
      // Thrown again after logging so that the caller learns that the message was not handled, for
      // instance because no session exists yet.
      throw error;
    }
  };
