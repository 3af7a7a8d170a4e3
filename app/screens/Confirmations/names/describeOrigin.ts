import { strings } from '~/locales/i18n';
import { hostnameOf } from '~/util/networks';
import { isDappOrigin, isExternalAppOrigin, withoutChannelPrefix } from '~/util/origins';
import { toPunycodeURL } from '~/util/punycode';

/** Who asks, in a word. Many origins are no web addresses. */
export function describeOrigin(origin: string | undefined): string {
  if (!origin || !isDappOrigin(origin)) return strings('confirm.origin.wallet');
  const claimed = withoutChannelPrefix(origin);
  if (!claimed || isExternalAppOrigin(claimed)) return strings('confirm.origin.external_app');
  // A letter of another script can pass for a Latin one.
  return hostnameOf(toPunycodeURL(claimed)) || claimed;
}
