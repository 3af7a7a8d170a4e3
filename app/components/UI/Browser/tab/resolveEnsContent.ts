import { withTimeLimit } from '@nembra/controller-host';
import { Platform } from 'react-native';
import { BuildConstants } from '~/constants/BuildConstants';
import { ReduxService } from '~/core/redux/ReduxService';
import { toOwnOrigin } from '~/platform/build-settings';
import { selectIpfsGatewayUrl } from '~/selectors/preferencesController';
import type { SiteAddress } from '~/util/browser';
import { resolveEnsToIpfsContentId } from '~/util/ens';
import { AppLogger } from '~/util/logger';

export const IPFS_GATEWAY_DISABLED_ERROR = 'IPFS gateway is disabled on security and privacy settings';

const PATIENCE_MS = 15_000;

/** Where the page of a name lies. `id` is what tells its addresses from others. */
export type EnsPage = { url: string; id: string };

/** Nothing where the name leads to no page. Fails when Ethereum does not answer, and while the gateway is switched off. */
export async function resolveEnsContent({ hostname, path }: SiteAddress): Promise<EnsPage | undefined> {
  const content = await resolveEnsToIpfsContentId(hostname);
  const { hash, type } = content ?? {};
  if (hash && type === 'ipfs-ns') {
    const gateway = selectIpfsGatewayUrl(ReduxService.store.getState());
    if (!gateway) throw new Error(IPFS_GATEWAY_DISABLED_ERROR);
    const url = gateway + hash + path;
    return (await isThere(url)) ? { url: toOwnOrigin(url), id: hash } : undefined;
  }
  if (hash && type === 'swarm-ns') return { url: BuildConstants.SWARM_DEFAULT_GATEWAY_URL + hash + path, id: hash };
  if (type === 'ipns-ns') return { url: BuildConstants.IPNS_DEFAULT_GATEWAY_URL + hostname + path, id: hostname };
  return undefined;
}

async function isThere(url: string): Promise<boolean> {
  // A browser refuses this header, or first asks the gateway for leave to send it.
  const headers = Platform.OS === 'web' ? undefined : { 'User-Agent': 'Lumarin Browser' };
  const ending = new AbortController();
  const request = fetch(url, { headers, signal: ending.signal, credentials: 'omit' });
  const answer = await withTimeLimit(request, PATIENCE_MS, () => undefined);
  // The page itself comes by the web view.
  ending.abort();
  if (!answer) throw new Error('The gateway is not answering');
  if (answer.status >= 400) AppLogger.log('Status code ', answer.status, url);
  return answer.status < 400;
}
