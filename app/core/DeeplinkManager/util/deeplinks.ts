import { BuildConstants } from '~/constants/BuildConstants';
import { ACTIONS, PROTOCOLS } from '~/constants/deeplinks';
import { universalLinkHosts } from '~/platform/build-settings';
import { getURLProtocol } from '~/util/urls';

/** The hosts whose links open the app. */
export const NEMBRA_DEEPLINK_HOSTS = universalLinkHosts;

// Longer texts are not parsed as links: some ten thousand characters take a phone a second.
const MAX_LINK_LENGTH = 64_000;
const MAX_PATH_LENGTH = 4000;

const OWN_SCHEMES: readonly unknown[] = [PROTOCOLS.NEMBRA, PROTOCOLS.VORNEL];
const WEB_SCHEMES: readonly unknown[] = [PROTOCOLS.HTTP, PROTOCOLS.HTTPS];
const APP_SCHEMES: readonly unknown[] = [...OWN_SCHEMES, PROTOCOLS.DAPP, PROTOCOLS.ETHEREUM, PROTOCOLS.WC];
const SDK_ACTIONS: readonly unknown[] = [
  ACTIONS.WC,
  ACTIONS.CONNECT,
  ACTIONS.QXSDK,
  ACTIONS.ANDROID_SDK,
  ACTIONS.AGENTIC_CLI,
];

/** Whether a text looks like a link that the app could open, valid or not. */
export function isLink(text: string): boolean {
  const scheme = getURLProtocol(text.trim());
  return APP_SCHEMES.includes(scheme) || WEB_SCHEMES.includes(scheme);
}

/** Whether the wallet's browser passes the link to the app instead of loading it. */
export function isInternalDeepLink(url: string): boolean {
  return APP_SCHEMES.includes(getURLProtocol(url)) || isOnOwnHost(url);
}

/** Whether a link belongs to the services through which other apps and pages connect. */
export function isSDKServiceDeeplink(url: string): boolean {
  return SDK_ACTIONS.includes(readAction(url));
}

/** Whether a link leads to predictions and nowhere else. For links from remote flags and banners. */
export const isAllowedPredictDeeplink = (link: unknown) =>
  typeof link === 'string' && link !== '' && readAction(link) === ACTIONS.PREDICT;

/**
 * Converts any link to the form `https://<host>/<action>/<rest>?<query>`, which all later code reads. Returns
 * undefined for a text that is no link.
 */
export function toUniversalLink(text: string): string | undefined {
  if (text.length > MAX_LINK_LENGTH) return undefined;
  const link = text.trim();
  const universal = rewrite(link, getURLProtocol(link));
  return universal && cutQuery(universal).length <= MAX_PATH_LENGTH ? universal : undefined;
}

/**
 * Returns the first part of the path, or the action "home" for a link that names none. Undefined for a text that is no
 * link.
 */
export function readAction(url: string): string | undefined {
  const link = toUniversalLink(url);
  if (!link) return undefined;
  return new URL(cutQuery(link)).pathname.split('/').find(Boolean)?.toLowerCase() ?? ACTIONS.HOME;
}

function rewrite(link: string, scheme = ''): string | undefined {
  const rest = link.slice(scheme.length + 1).replace(/^\/+/, '');
  if (OWN_SCHEMES.includes(scheme)) return withHost(rest);
  if (scheme === PROTOCOLS.ETHEREUM) return withHost(`${ACTIONS.SEND}/${rest}`);
  // A WalletConnect link has only printable ASCII characters, and half of a surrogate pair cannot be encoded.
  if (scheme === PROTOCOLS.WC) return withHost(`${ACTIONS.WC}?uri=${encodeURIComponent(link.replace(/[^!-~]/g, ''))}`);
  if (scheme === PROTOCOLS.DAPP) return withHost(`${ACTIONS.DAPP}/${rest}`);
  if (!WEB_SCHEMES.includes(scheme) || !readSite(link)) return undefined;
  return isOnOwnHost(link) ? link : withHost(`${ACTIONS.DAPP}/${link}`);
}

const withHost = (path: string) => `https://${BuildConstants.QX_UNIVERSAL_LINK_HOST}/${path}`;
const cutQuery = (url: string) => url.split(/[?#]/, 1)[0] ?? '';

// The address is parsed before it is compared: a name before an "@", a longer host or a piece of the query can look
// like our host.
function isOnOwnHost(url: string): boolean {
  const { protocol, host, username, password } = readSite(url) ?? {};
  return protocol === 'https:' && !username && !password && NEMBRA_DEEPLINK_HOSTS.some((own) => own === host);
}

/** Parses a web address up to its path. */
function readSite(url: string): URL | undefined {
  const [site = ''] = /^https?:[\\/]*[^\\/?#]*/i.exec(url) ?? [];
  return site.length <= MAX_PATH_LENGTH && URL.canParse(site) ? new URL(site) : undefined;
}
