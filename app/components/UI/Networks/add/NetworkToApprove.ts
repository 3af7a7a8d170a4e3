import type { Hex } from '@nembra/primitives';
import type { PopularNetwork } from '~/util/networks';

/** A network that a site, a link or the wallet proposes to add. */
export type NetworkToApprove = {
  chainId: Hex;
  nickname: string;
  ticker: string;
  rpcUrl: string;
  blockExplorerUrl?: string;
  failoverRpcUrls?: string[];
};

export function toNetworkToApprove({ chainId, nickname, ticker, rpcUrl, rpcPrefs }: PopularNetwork): NetworkToApprove {
  return { chainId, nickname, ticker, rpcUrl, blockExplorerUrl: rpcPrefs.blockExplorerUrl };
}
