import { strings } from '~/locales/i18n';
import { hostnameOf } from '~/util/networks';
import { isDappOrigin, isExternalAppOrigin, withoutChannelPrefix } from '~/util/origins';

/** Who asks, in a word. Many origins are no web addresses. */
export function describeOrigin(origin: string | undefined): string {
  if (!origin || !isDappOrigin(origin)) return strings('confirm.origin.wallet');
  const claimed = withoutChannelPrefix(origin);
  if (!claimed || isExternalAppOrigin(claimed)) return strings('confirm.origin.external_app');
  return hostnameOf(claimed) || claimed;
}
