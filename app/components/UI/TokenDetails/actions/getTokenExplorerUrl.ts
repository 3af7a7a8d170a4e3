import type { NetworkState } from '@nembra/network-controller';
import type { CaipChainId } from '@nembra/primitives';
import { MULTICHAIN_NETWORK_BLOCK_EXPLORER_FORMAT_URLS_MAP } from '~/constants/blockExplorers';
import type { TokenRecord } from '~/util/assets';
import { findBlockExplorerUrlForChain, formatBlockExplorerTokenUrl } from '~/util/networks';
import { getShownContractAddress } from '../facts/getTokenDetails';

/** The token's page in its chain's block explorer; for a native coin, the explorer's home page. */
export function getTokenExplorerUrl(
  token: TokenRecord,
  networks: NetworkState['networkConfigurationsByChainId'],
): string | undefined {
  const explorerUrl = findBlockExplorerUrlForChain(token.chainId, networks)?.replace(/\/+$/, '');
  const address = getShownContractAddress(token);
  if (!explorerUrl || !address) return explorerUrl;
  const formats = MULTICHAIN_NETWORK_BLOCK_EXPLORER_FORMAT_URLS_MAP[token.chainId as CaipChainId];
  return formats
    ? formatBlockExplorerTokenUrl(formats, encodeURIComponent(address))
    : `${explorerUrl}/token/${address}`;
}
