import { cleanLabel } from '@nembra/primitives';
import { isInternalOrigin } from '~/core/RPCMethods';
import { toPlainLetters } from '~/util/confusables';
import { getHostFromUrl } from '~/util/urls';
import type { RemoteClaim } from './tables';

const LONGEST_NAME = 60;
/**
 * The names that users know the wallet by. They are found inside longer names too: "Vornel Support" also claims to be
 * the wallet.
 */
const OWN_NAMES = /vornel|nembra/i;

/**
 * Returns the name under which a remote app is shown: the host that it claims, otherwise its name. Empty for an app
 * that claims to be the wallet itself.
 */
export function describeClaim({ name, url }: RemoteClaim): string {
  const host = /^https?:\/\//i.test(url ?? '') ? getHostFromUrl(url) : undefined;
  if (host?.includes('.')) return host;
  const claimed = host || cleanLabel(name ?? '', LONGEST_NAME);
  return isInternalOrigin(claimed) || OWN_NAMES.test(toPlainLetters(claimed)) ? '' : claimed;
}
