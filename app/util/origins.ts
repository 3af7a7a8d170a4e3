import { BuildConstants } from '~/constants/BuildConstants';
import { INTERNAL_ORIGINS, WALLET_CONNECT_ORIGIN } from '~/constants/origins';
import { isPairingTopic, isUUID } from './isUUID';

const { DEEPLINKS, QX_SDK, REQUEST_SOURCES } = BuildConstants;

const REMOTE_PREFIXES = [WALLET_CONNECT_ORIGIN, QX_SDK.SDK_REMOTE_ORIGIN, QX_SDK.SDK_CONNECT_V2_ORIGIN];

const EXTERNAL_SOURCES: readonly unknown[] = [
  REQUEST_SOURCES.SDK_REMOTE_CONN,
  REQUEST_SOURCES.QX_CONNECT,
  REQUEST_SOURCES.WC,
  REQUEST_SOURCES.WC2,
];

/** Whether a request comes from outside the wallet. */
export function isDappOrigin(origin: string | undefined): boolean {
  return Boolean(origin) && !INTERNAL_ORIGINS.includes(origin ?? '');
}

/** Whether the origin is a connection channel, such as a deep link or a WalletConnect topic, and not a site. */
export function isExternalAppOrigin(origin: string | undefined): boolean {
  if (!origin) return false;
  return (
    origin === DEEPLINKS.ORIGIN_DEEPLINK ||
    origin === DEEPLINKS.ORIGIN_QR_CODE ||
    isUUID(origin) ||
    isPairingTopic(origin)
  );
}

export function isExternalAppRequestSource(requestSource: unknown): boolean {
  return EXTERNAL_SOURCES.includes(requestSource);
}

/** Whether the request comes from an app outside the wallet's browser, which may claim any name. */
export function isUnverifiableOrigin(origin: string): boolean {
  return REMOTE_PREFIXES.some((prefix) => origin.startsWith(prefix)) || isExternalAppOrigin(origin);
}

/** The origin that the app claims, without the prefix of its connection channel. */
export function withoutChannelPrefix(origin: string): string {
  return REMOTE_PREFIXES.reduce((rest, prefix) => (rest.startsWith(prefix) ? rest.slice(prefix.length) : rest), origin);
}
