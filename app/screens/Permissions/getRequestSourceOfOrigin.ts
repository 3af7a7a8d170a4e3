import { BuildConstants } from '~/constants/BuildConstants';
import { WALLET_CONNECT_ORIGIN } from '~/constants/origins';
import { isUnverifiableOrigin } from '~/util/origins';

const { QX_SDK, REQUEST_SOURCES } = BuildConstants;

/** The channel through which a site sends its requests. */
export function getRequestSourceOfOrigin(origin: string): string {
  if (origin.startsWith(WALLET_CONNECT_ORIGIN)) return REQUEST_SOURCES.WC2;
  if (origin.startsWith(QX_SDK.SDK_CONNECT_V2_ORIGIN)) return REQUEST_SOURCES.QX_CONNECT;
  return isUnverifiableOrigin(origin) ? REQUEST_SOURCES.SDK_REMOTE_CONN : REQUEST_SOURCES.IN_APP_BROWSER;
}
