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

/** The page to which an ENS name resolves. `id` identifies its addresses. */
export type EnsPage = { url: string; id: string };

/**
 * Resolves an ENS name to its page; undefined if it has none. Rejects if Ethereum does not answer, or if the gateway is
 * switched off.
 */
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
  // A browser forbids this header, or sends a preflight request for it.
  const headers = Platform.OS === 'web' ? undefined : { 'User-Agent': 'Lumarin Browser' };
  const ending = new AbortController();
  const request = fetch(url, { headers, signal: ending.signal, credentials: 'omit' });
  const answer = await withTimeLimit(request, PATIENCE_MS, () => undefined);
  // Only the headers were needed; the web view loads the page itself.
  ending.abort();
  if (!answer) throw new Error('The gateway is not answering');
  if (answer.status >= 400) AppLogger.log('Status code ', answer.status, url);
  return answer.status < 400;
}
