import { getOriginProvenance } from '~/core/RemoteConnections';
import { strings } from '~/locales/i18n';
import { hostnameOf } from '~/util/networks';
import { isDappOrigin, isExternalAppOrigin, withoutChannelPrefix } from '~/util/origins';
import { toPunycodeURL } from '~/util/punycode';

/** A short name for the requester. Many origins are not web addresses. */
export function describeOrigin(origin: string | undefined): string {
  if (!origin || !isDappOrigin(origin)) return strings('confirm.origin.wallet');
  const claimed = withoutChannelPrefix(origin);
  // The calls of a connected app are stored under the id of its connection.
  if (!claimed || isExternalAppOrigin(claimed)) {
    return getOriginProvenance(claimed)?.selfReported || strings('confirm.origin.external_app');
  }
  // Punycode, because a letter of another script can look like a Latin one.
  return hostnameOf(toPunycodeURL(claimed)) || claimed;
}
