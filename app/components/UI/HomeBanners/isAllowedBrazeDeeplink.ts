import { BuildConstants } from '~/constants/BuildConstants';
import { ACTIONS, PROTOCOLS } from '~/constants/deeplinks';
import { readAction } from '~/core/DeeplinkManager';

const OWN_PROTOCOLS = [`${PROTOCOLS.NEMBRA}:`, `${PROTOCOLS.VORNEL}:`];
const OWN_HOSTS = [
  BuildConstants.QX_UNIVERSAL_LINK_HOST,
  BuildConstants.QX_UNIVERSAL_LINK_HOST_ALTERNATE,
  BuildConstants.QX_UNIVERSAL_LINK_TEST_APP_HOST,
  BuildConstants.QX_UNIVERSAL_LINK_TEST_APP_HOST_ALTERNATE,
  BuildConstants.QX_IO_UNIVERSAL_LINK_HOST,
  BuildConstants.QX_IO_UNIVERSAL_LINK_TEST_HOST,
].filter(Boolean);
/** They connect the wallet to somebody. */
const CONNECTING: readonly string[] = [
  ACTIONS.CONNECT,
  ACTIONS.WC,
  ACTIONS.QXSDK,
  ACTIONS.ANDROID_SDK,
  ACTIONS.AGENTIC_CLI,
];

/** Whether a link that a banner or a slide brings may open. It leads to a screen of the app, and connects to nobody. */
export function isAllowedBrazeDeeplink(url: unknown): boolean {
  if (typeof url !== 'string' || !url) return false;
  // The scheme in capitals or a blank before it is still the same link.
  const link = parse(url);
  if (!link) return false;
  const isOwn = OWN_PROTOCOLS.includes(link.protocol);
  const isUniversal = link.protocol === `${PROTOCOLS.HTTPS}:` && OWN_HOSTS.includes(link.host);
  if (!isOwn && !isUniversal) return false;
  if (link.username || link.password) return false;
  return !CONNECTING.includes(readAction(link.href) ?? '');
}

function parse(url: string): URL | undefined {
  try {
    return new URL(url);
  } catch {
    return undefined;
  }
}
