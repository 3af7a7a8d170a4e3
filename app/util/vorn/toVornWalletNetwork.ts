import { VornApiError, type VornPublicConfig } from '@nembra/vorn-protocol';
import { PopularList, type PopularNetwork } from '../networks/popularNetworks';
import { getVornFailoverRpcUrls } from './public-config';

const OP_SEPOLIA_CHAIN_ID = 11155420;

/** The VORN chain's configuration for the wallet. Its RPC URL comes from the build, never from the back end. */
export function toVornWalletNetwork({ chainId, chainHex }: VornPublicConfig): PopularNetwork {
  const popular = PopularList.find((network) => network.chainId === chainHex);
  if (popular) return popular;
  const [rpcUrl] = getVornFailoverRpcUrls({ chainId });
  if (chainId !== OP_SEPOLIA_CHAIN_ID || !rpcUrl) throw new VornApiError(`No node is known for VORN chain ${chainId}`);
  const rpcPrefs = { blockExplorerUrl: 'https://sepolia-optimism.etherscan.io' };
  return { chainId: chainHex, nickname: 'OP Sepolia', ticker: 'ETH', rpcUrl, rpcPrefs };
}

/** A key that changes if the programme moves to another chain or network. */
export const getVornNetworkFingerprint = ({ chainHex, network, networkProfile }: VornPublicConfig): string =>
  [chainHex, network, networkProfile].join(' ');
