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

/** The page as it is now. */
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

/** The channel through which requests come. */
export function getRequestSource(analytics: ConnectionAnalytics, isWalletConnect: boolean): string {
  if (analytics.isRemoteConn) {
    return analytics.transport === TransportType.MWP ? REQUEST_SOURCES.QX_CONNECT : REQUEST_SOURCES.SDK_REMOTE_CONN;
  }
  return isWalletConnect ? REQUEST_SOURCES.WC : REQUEST_SOURCES.IN_APP_BROWSER;
}

/** Joins what one remote session does, where there is one. */
export function withRemoteSessionId({ remote_session_id }: ConnectionAnalytics): { remote_session_id?: string } {
  return remote_session_id ? { remote_session_id } : {};
}
