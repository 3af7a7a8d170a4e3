import { type Json, withoutUndefined } from '@nembra/primitives';
import { BuildConstants } from '~/constants/BuildConstants';
import { TransportType } from '~/core/Analytics';
import type { ConnectionAnalytics, ConnectionPageMeta, TextReference } from './types';

const { REQUEST_SOURCES } = BuildConstants;

export type PageMetaSource = {
  url: TextReference;
  title: TextReference;
  icon: TextReference;
  channelId?: string;
  analytics: ConnectionAnalytics;
  getSource(): string;
};

/** Returns the current data of the page. */
export function getPageMeta({ url, title, icon, channelId, analytics, getSource }: PageMetaSource): ConnectionPageMeta {
  return withoutUndefined({
    url: url.current,
    title: title.current,
    icon: icon.current,
    channelId,
    analytics: withoutUndefined({
      request_source: getSource(),
      remote_request_platform: analytics.platform,
      ...withRemoteSessionId(analytics),
    }) as Record<string, Json>,
  });
}

/** Returns the kind of connection that a request comes through, for analytics. */
export function getRequestSource(analytics: ConnectionAnalytics, isWalletConnect: boolean): string {
  if (analytics.isRemoteConn) {
    return analytics.transport === TransportType.MWP ? REQUEST_SOURCES.QX_CONNECT : REQUEST_SOURCES.SDK_REMOTE_CONN;
  }
  return isWalletConnect ? REQUEST_SOURCES.WC : REQUEST_SOURCES.IN_APP_BROWSER;
}

/** Returns the id that links the events of one remote session, if there is one. */
export function withRemoteSessionId({ remote_session_id }: ConnectionAnalytics): { remote_session_id?: string } {
  return remote_session_id ? { remote_session_id } : {};
}
