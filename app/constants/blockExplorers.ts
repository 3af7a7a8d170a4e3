import { BlockExplorerUrl } from '@nembra/network-controller';
import { BtcScope, type CaipChainId, SolScope, TrxScope, XlmScope } from '@nembra/primitives';
import { buildSettings } from '~/platform/build-settings';

export const ETHERSCAN_HOST = 'etherscan.io';

export const MAINNET_BLOCK_EXPLORER = BlockExplorerUrl.mainnet;
export const SEPOLIA_BLOCK_EXPLORER = BlockExplorerUrl.sepolia;
export const BASE_MAINNET_BLOCK_EXPLORER = BlockExplorerUrl['base-mainnet'];
export const BSC_MAINNET_BLOCK_EXPLORER = BlockExplorerUrl['bsc-mainnet'];
export const TIVRA_MAINNET_BLOCK_EXPLORER = `https://${buildSettings.tivraExplorerHost}`;
export const TIVRA_SEPOLIA_BLOCK_EXPLORER = `https://sepolia.${buildSettings.tivraExplorerHost}`;
export const TIVRA_GOERLI_BLOCK_EXPLORER = `https://goerli.${buildSettings.tivraExplorerHost}`;

/** Marks a network without an explorer where a URL is expected. */
export const NO_RPC_BLOCK_EXPLORER = 'NO_BLOCK_EXPLORER';

/** URL templates for an explorer's pages, with the placeholders `{address}` and `{txId}`. */
export type BlockExplorerFormatUrls = {
  url: string;
  address: string;
  transaction: string;
  /** A token's page. If absent, the address's page is used. */
  token?: string;
};

const mempool = (url: string): BlockExplorerFormatUrls => ({
  url,
  address: `${url}/address/{address}`,
  transaction: `${url}/tx/{txId}`,
});

const solscan = (cluster = ''): BlockExplorerFormatUrls => ({
  url: `https://solscan.io/${cluster}`,
  address: `https://solscan.io/account/{address}${cluster}`,
  transaction: `https://solscan.io/tx/{txId}${cluster}`,
  token: `https://solscan.io/token/{address}${cluster}`,
});

const tronscan = (url: string): BlockExplorerFormatUrls => ({
  url,
  address: `${url}/#/address/{address}`,
  transaction: `${url}/#/transaction/{txId}`,
  token: `${url}/#/token20/{address}`,
});

const stellar = (network: string): BlockExplorerFormatUrls => ({
  url: `https://stellar.expert/explorer/${network}`,
  address: `https://stellar.expert/explorer/${network}/account/{address}`,
  transaction: `https://stellar.expert/explorer/${network}/tx/{txId}`,
  token: `https://stellar.expert/explorer/${network}/asset/{address}`,
});

export const MULTICHAIN_NETWORK_BLOCK_EXPLORER_FORMAT_URLS_MAP: Readonly<Record<CaipChainId, BlockExplorerFormatUrls>> =
  {
    [BtcScope.Mainnet]: mempool('https://mempool.space'),
    [BtcScope.Testnet]: mempool('https://mempool.space/testnet'),
    [BtcScope.Testnet4]: mempool('https://mempool.space/testnet4'),
    [BtcScope.Signet]: mempool('https://mempool.space/signet'),
    [SolScope.Mainnet]: solscan(),
    [SolScope.Testnet]: solscan('?cluster=testnet'),
    [SolScope.Devnet]: solscan('?cluster=devnet'),
    [TrxScope.Mainnet]: tronscan('https://tronscan.org'),
    [TrxScope.Nile]: tronscan('https://nile.tronscan.org'),
    [TrxScope.Shasta]: tronscan('https://shasta.tronscan.org'),
    [XlmScope.Pubnet]: stellar('public'),
    [XlmScope.Testnet]: stellar('testnet'),
  };
