import type { ProviderMessage } from '@nembra/page-provider';
import { INTERNAL_ORIGINS } from '~/constants/origins';
import { TransportType } from '~/core/Analytics';
import { BackgroundBridge, type WalletConnectRequestActions } from '~/core/BackgroundBridge';
import { getRpcMethodMiddleware } from '~/core/RPCMethods';
import { isPairingTopic, isUUID } from '~/util/isUUID';
import { describeClaim } from './describeClaim';
import { stampOriginProvenance } from './originProvenance';
import { RemoteConnections } from './RemoteConnections';
import type { RemoteClaim } from './tables';
import { RemoteTransport } from './transports';

export type RemoteBridgeOptions = {
  transport: RemoteTransport;
  /** The subject of the permission: a pairing topic for WalletConnect, otherwise a UUID. */
  subject: string;
  claim: RemoteClaim;
  /** For analytics: the platform that the app reports, and the id that links its events. */
  platform?: string;
  remoteSessionId?: string;
  getNetworkClientIdOfRequest?(id: unknown): string | undefined;
  getKeyOfRequest?(id: unknown): string | undefined;
} & (
  | { sendMessage(message: ProviderMessage): unknown; wcRequestActions?: undefined }
  | { wcRequestActions: WalletConnectRequestActions; sendMessage?: undefined }
);

/**
 * Creates the bridge of one remote connection; end it with the connection. Throws if the subject does not belong to
 * the connection.
 */
export function createRemoteBridge({
  transport,
  subject,
  claim,
  platform,
  remoteSessionId,
  sendMessage,
  wcRequestActions,
  getNetworkClientIdOfRequest,
  getKeyOfRequest,
}: RemoteBridgeOptions): BackgroundBridge {
  checkRemoteSubject({ transport, subject });
  const name = describeClaim(claim);
  const isWalletConnect = transport === RemoteTransport.WalletConnect;
  stampOriginProvenance({ connectionId: subject, transport, selfReported: name });
  const text = (current: string | undefined) => ({ current });
  return new BackgroundBridge({
    url: `https://${isWalletConnect ? 'walletconnect' : 'sdk'}.invalid`,
    channelId: subject,
    isWalletConnect,
    originMetadata: { transport, selfReportedOrigin: name },
    sendMessage,
    wcRequestActions,
    getNetworkClientIdOfRequest,
    getKeyOfRequest,
    getRpcMethodMiddleware: ({ getProviderState }) =>
      getRpcMethodMiddleware({
        hostname: name,
        channelId: subject,
        getProviderState,
        url: text(claim.url ?? name),
        title: text(name),
        icon: text(claim.icon),
        isWalletConnect,
        analytics: {
          isRemoteConn: !isWalletConnect,
          transport: TRANSPORT_TYPES[transport],
          platform,
          remote_session_id: remoteSessionId,
        },
      }),
  });
}

/**
 * Throws unless the id has the form of its channel and belongs to no other connection: a link could use somebody
 * else's id.
 */
export function checkRemoteSubject({ transport, subject }: { transport: RemoteTransport; subject: string }): void {
  const hasForm = transport === RemoteTransport.WalletConnect ? isPairingTopic(subject) : isUUID(subject);
  if (!hasForm || INTERNAL_ORIGINS.includes(subject) || RemoteConnections.isTakenByOther({ transport, subject })) {
    throw new Error('The id of a remote connection is not its own');
  }
}

const TRANSPORT_TYPES = {
  [RemoteTransport.WalletConnect]: TransportType.WALLETCONNECT,
  [RemoteTransport.SDKv1]: TransportType.SOCKET_RELAY,
  [RemoteTransport.QXConnect]: TransportType.MWP,
} as const;
