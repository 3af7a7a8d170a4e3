/*
 * Turns a connection whose two sides have met into one that can carry requests. It stores who the
 * app says it is, waits for the unlock, builds the session bridge unless the connection is still
 * ready, and then announces the authorization. Later requests reach that bridge through
 * handleConnectionMessage.
 */
import { EIP1193_CHANNEL } from '@nembra/page-provider';
import { BuildConstants } from '~/constants/BuildConstants';
import type { EngineHolder } from '~/core/Engine/holder';
import { SessionBridge } from '~/core/RelaySessions';
import { RemoteTransport, waitForKeychainUnlocked } from '~/core/RemoteConnections';
import type { OriginatorInfo } from '~/reducers/sdk';
import type { Connection } from './Connection';
import type { ApproveHost, UpdateOriginatorInfos } from './handlers';
import { getSDKConnect } from './holder';

type ReadyOptions = {
  originatorInfo: OriginatorInfo | undefined;
  engine: typeof EngineHolder;
  connection: Connection;
  updateOriginatorInfos: UpdateOriginatorInfos;
  approveHost: ApproveHost;
  disapprove(channelId: string): void;
  onError(error: unknown): void;
};

/**
 * Called when both sides are connected, so that the app can send requests. The user decides about its access when it
 * does.
 */
export async function handleConnectionReady(options: ReadyOptions): Promise<void> {
  const { originatorInfo, engine, connection, updateOriginatorInfos, approveHost, onError } = options;
  const { channelId, origin } = connection;
  if (!originatorInfo) return onError(new Error('An app does not say who it is'));
  // Set before the wait below, because a link connection that drops while this flag is false gets
  // disconnected for good.
  connection.receivedClientsReady = true;
  connection.originatorInfo = originatorInfo;
  updateOriginatorInfos({ channelId, originatorInfo });
  const keyringController = engine.context.KeyringController;
  await waitForKeychainUnlocked({ keyringController, context: 'connection::on_clients_ready' });
  // With relay persistence a disconnect leaves this flag true, so the app's return reuses the
  // session instead of building a second one.
  if (!connection.isReady) {
    const { title, url, icon, platform, anonId } = originatorInfo;
    try {
      connection.session = new SessionBridge({
        client: connection.remote.client,
        requests: connection.remote.requests,
        transport: RemoteTransport.SDKv1,
        subject: channelId,
        claim: { name: title, url, icon },
        platform: platform || BuildConstants.QX_SDK.UNKNOWN_PARAM,
        remoteSessionId: anonId,
        onRefused: () => getSDKConnect()?.removeInBackground(channelId),
        // Messages without an id pass unchanged. For others the batch manager gives either an
        // answer to return or the next request, which goes into the session while undefined is
        // returned in place of an answer.
        passAnswer(data) {
          if (data.id === undefined) return data;
          const outcome = connection.batchRPCManager.take(data);
          if ('answer' in outcome) return outcome.answer;
          const { next, ...info } = outcome;
          connection.session?.pass({ name: EIP1193_CHANNEL, data: next }, info);
          return undefined;
        },
      });
    } catch (error) {
      // The connection stays not ready, so a later ready event can try again.
      return onError(error);
    }
    connection.remote.client.on('presence', connection.session.notePresence);
    connection.isReady = true;
    // An app that comes back after it had left has to ask first.
    if (connection.initialConnection || connection.lastAuthorized > Date.now()) {
      // After a disconnect has set lastAuthorized to 0 and initialConnection to false, neither
      // condition holds, and the first request asks the user instead.
      approveHost({ host: BuildConstants.QX_SDK.SDK_REMOTE_ORIGIN + channelId, hostname: origin });
    }
  }
  connection.markReady();
  connection.sendAuthorized();
  connection.setLoading(false);
}
