import { BuildConstants } from '~/constants/BuildConstants';
import { ACTIONS, PROTOCOLS } from '~/constants/deeplinks';
import { universalLinkHosts } from '~/platform/build-settings';
import { getURLProtocol } from '~/util/urls';

/** The hosts whose links open the app. */
export const NEMBRA_DEEPLINK_HOSTS = universalLinkHosts;

// Longer texts are no links: a phone needs a second to parse some ten thousand signs.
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

/** Whether a text has the form of something that links can open, of whatever worth. */
export function isLink(text: string): boolean {
  const scheme = getURLProtocol(text.trim());
  return APP_SCHEMES.includes(scheme) || WEB_SCHEMES.includes(scheme);
}

/** Whether the wallet's browser hands the link over instead of loading it. */
export function isInternalDeepLink(url: string): boolean {
  return APP_SCHEMES.includes(getURLProtocol(url)) || isOnOwnHost(url);
}

/** Whether a link is for the services through which other apps and pages connect. */
export function isSDKServiceDeeplink(url: string): boolean {
  return SDK_ACTIONS.includes(readAction(url));
}

/** Whether a link leads to predictions, and nowhere else: for links that a remote flag or a banner brings. */
export const isAllowedPredictDeeplink = (link: unknown) =>
  typeof link === 'string' && link !== '' && readAction(link) === ACTIONS.PREDICT;

/**
 * The one form that everything after it reads, `https://<host>/<action>/<rest>?<query>`: schemes name the action in
 * several ways. Nothing for a text that is no link.
 */
export function toUniversalLink(text: string): string | undefined {
  if (text.length > MAX_LINK_LENGTH) return undefined;
  const link = text.trim();
  const universal = rewrite(link, getURLProtocol(link));
  return universal && cutQuery(universal).length <= MAX_PATH_LENGTH ? universal : undefined;
}

/** The first part of the path; a link that names nothing leads home. Nothing for a text that is no link. */
export function readAction(url: string): string | undefined {
  const link = toUniversalLink(url);
  if (!link) return undefined;
  return new URL(cutQuery(link)).pathname.split('/').find(Boolean)?.toLowerCase() ?? ACTIONS.HOME;
}

function rewrite(link: string, scheme = ''): string | undefined {
  const rest = link.slice(scheme.length + 1).replace(/^\/+/, '');
  if (OWN_SCHEMES.includes(scheme)) return withHost(rest);
  if (scheme === PROTOCOLS.ETHEREUM) return withHost(`${ACTIONS.SEND}/${rest}`);
  // Such a link has no other signs, and half of a pair cannot be encoded.
  if (scheme === PROTOCOLS.WC) return withHost(`${ACTIONS.WC}?uri=${encodeURIComponent(link.replace(/[^!-~]/g, ''))}`);
  if (scheme === PROTOCOLS.DAPP) return withHost(`${ACTIONS.DAPP}/${rest}`);
  if (!WEB_SCHEMES.includes(scheme) || !readSite(link)) return undefined;
  return isOnOwnHost(link) ? link : withHost(`${ACTIONS.DAPP}/${link}`);
}

const withHost = (path: string) => `https://${BuildConstants.QX_UNIVERSAL_LINK_HOST}/${path}`;
const cutQuery = (url: string) => url.split(/[?#]/, 1)[0] ?? '';

// After parsing: a name before an "@", a longer host or a piece of the query only looks like ours.
function isOnOwnHost(url: string): boolean {
  const { protocol, host, username, password } = readSite(url) ?? {};
  return protocol === 'https:' && !username && !password && NEMBRA_DEEPLINK_HOSTS.some((own) => own === host);
}

/** A web address as far as its path. */
function readSite(url: string): URL | undefined {
  const [site = ''] = /^https?:[\\/]*[^\\/?#]*/i.exec(url) ?? [];
  return site.length <= MAX_PATH_LENGTH && URL.canParse(site) ? new URL(site) : undefined;
}
