import { BuildConstants } from '~/constants/BuildConstants';

const { REQUEST_SOURCES } = BuildConstants;

export const RemoteTransport = { WalletConnect: 'walletconnect', SDKv1: 'sdk-v1', QXConnect: 'qxconnect' } as const;
export type RemoteTransport = (typeof RemoteTransport)[keyof typeof RemoteTransport];

const SOURCES: Record<string, string> = {
  [RemoteTransport.WalletConnect]: REQUEST_SOURCES.WC,
  [RemoteTransport.SDKv1]: REQUEST_SOURCES.SDK_REMOTE_CONN,
  [RemoteTransport.QXConnect]: REQUEST_SOURCES.QX_CONNECT,
};

/** Returns the request source for analytics. */
export function getRequestSourceForTransport(transport: RemoteTransport): string {
  const source = Object.hasOwn(SOURCES, transport) ? SOURCES[transport] : undefined;
  if (!source) throw new Error(`Unknown remote transport: ${transport}`);
  return source;
}
