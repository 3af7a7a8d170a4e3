import { tryParseUrl } from '@nembra/primitives';
import { BuildConstants } from '~/constants/BuildConstants';
import { PROTOCOLS } from '~/constants/deeplinks';
import { isSDKServiceDeeplink, readAction } from '~/core/DeeplinkManager';

const OWN_PROTOCOLS = [`${PROTOCOLS.NEMBRA}:`, `${PROTOCOLS.VORNEL}:`];
const OWN_HOSTS = [
  BuildConstants.QX_UNIVERSAL_LINK_HOST,
  BuildConstants.QX_UNIVERSAL_LINK_HOST_ALTERNATE,
  BuildConstants.QX_UNIVERSAL_LINK_TEST_APP_HOST,
  BuildConstants.QX_UNIVERSAL_LINK_TEST_APP_HOST_ALTERNATE,
  BuildConstants.QX_IO_UNIVERSAL_LINK_HOST,
  BuildConstants.QX_IO_UNIVERSAL_LINK_TEST_HOST,
].filter(Boolean);

/**
 * Whether a link from a banner, a slide or a marketing push may open. It must lead to a screen of the app and connect
 * to nothing.
 */
export function isAllowedBrazeDeeplink(url: unknown): boolean {
  if (typeof url !== 'string' || !url) return false;
  // Parsing accepts upper-case schemes and leading blanks, since these links would open too.
  const link = tryParseUrl(url);
  if (!link) return false;
  const isOwn = OWN_PROTOCOLS.includes(link.protocol);
  const isUniversal = link.protocol === `${PROTOCOLS.HTTPS}:` && OWN_HOSTS.includes(link.host);
  if (!isOwn && !isUniversal) return false;
  if (link.username || link.password) return false;
  // The original text is checked, because it is what will be opened: a normalised "home/../connect" would lose the
  // part that counts.
  return readAction(url) !== undefined && !isSDKServiceDeeplink(url);
}
