import { cleanLabel } from '@nembra/primitives';
import { isInternalOrigin } from '~/core/RPCMethods';
import { toPlainLetters } from '~/util/confusables';
import { getHostFromUrl } from '~/util/urls';
import type { RemoteClaim } from './tables';

const LONGEST_NAME = 60;
/** Under which people know the wallet, whatever stands around it: "Vornel Support" is a claim to be the wallet, too. */
const OWN_NAMES = /vornel|nembra/i;

/**
 * What a remote app is called everywhere: the host that it claims, or its name where it claims none. Nothing for one that
 * claims to be the wallet itself.
 */
export function describeClaim({ name, url }: RemoteClaim): string {
  const host = /^https?:\/\//i.test(url ?? '') ? getHostFromUrl(url) : undefined;
  if (host?.includes('.')) return host;
  const claimed = host || cleanLabel(name ?? '', LONGEST_NAME);
  return isInternalOrigin(claimed) || OWN_NAMES.test(toPlainLetters(claimed)) ? '' : claimed;
}
