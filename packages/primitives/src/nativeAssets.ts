import { BtcScope, SolScope, TrxScope, XlmScope } from './accounts';
import { type CaipAssetType, type CaipChainId, toEvmCaipChainId } from './caip';
import { formatChainIdToCaip } from './chainIdForms';
import { CHAIN_IDS } from './chainIds';
import type { Hex } from './hex';

export const ZERO_ADDRESS: Hex = '0x0000000000000000000000000000000000000000';
const POLYGON_NATIVE_TOKEN_ADDRESS: Hex = '0x0000000000000000000000000000000000001010';

export type NativeAsset = { assetId: CaipAssetType; symbol: string; name: string; decimals: number };

/** `coinType` is the coin's number in SLIP-44. */
type Coin = { symbol: string; name: string; coinType: number; decimals?: number };

const ETHER: Coin = { symbol: 'ETH', name: 'Ethereum', coinType: 60 };
const testCoin = (symbol: string): Coin => ({ symbol, name: symbol, coinType: 1 });

const EVM_COINS: Record<Hex, Coin> = {
  [CHAIN_IDS.MAINNET]: ETHER,
  [CHAIN_IDS.ARBITRUM]: ETHER,
  [CHAIN_IDS.BASE]: ETHER,
  [CHAIN_IDS.MEGAETH_MAINNET]: ETHER,
  [CHAIN_IDS.OPTIMISM]: ETHER,
  [CHAIN_IDS.ROBINHOOD]: ETHER,
  [CHAIN_IDS.SCROLL]: ETHER,
  [CHAIN_IDS.TIVRA_MAINNET]: ETHER,
  [CHAIN_IDS.ZKSYNC_ERA]: ETHER,
  [CHAIN_IDS.AVAXCCHAIN]: { symbol: 'AVAX', name: 'Avalanche', coinType: 9005 },
  [CHAIN_IDS.BSC]: { symbol: 'BNB', name: 'BNB', coinType: 714 },
  [CHAIN_IDS.CELO]: { symbol: 'CELO', name: 'Celo', coinType: 52752 },
  [CHAIN_IDS.FANTOM]: { symbol: 'FTM', name: 'Fantom', coinType: 1007 },
  [CHAIN_IDS.GNOSIS]: { symbol: 'XDAI', name: 'xDai', coinType: 700 },
  [CHAIN_IDS.HYPER_EVM]: { symbol: 'HYPE', name: 'Hyperliquid', coinType: 2457 },
  [CHAIN_IDS.MONAD]: { symbol: 'MON', name: 'Monad', coinType: 268435779 },
  [CHAIN_IDS.POLYGON]: { symbol: 'POL', name: 'Polygon', coinType: 966 },
  [CHAIN_IDS.SEI]: { symbol: 'SEI', name: 'Sei', coinType: 19000118 },
};

const EVM_TEST_COINS: Record<Hex, Coin> = {
  [CHAIN_IDS.BASE_SEPOLIA]: testCoin('ETH'),
  [CHAIN_IDS.BSC_TESTNET]: testCoin('tBNB'),
  [CHAIN_IDS.GOERLI]: testCoin('GoerliETH'),
  [CHAIN_IDS.HOODI]: testCoin('ETH'),
  [CHAIN_IDS.MANTLE_SEPOLIA]: testCoin('MNT'),
  [CHAIN_IDS.MEGAETH_TESTNET]: testCoin('MegaETH'),
  [CHAIN_IDS.MEGAETH_TESTNET_V2]: testCoin('MegaETH'),
  [CHAIN_IDS.MONAD_TESTNET]: testCoin('MON'),
  [CHAIN_IDS.MUMBAI]: testCoin('MATIC'),
  [CHAIN_IDS.OPTIMISM_SEPOLIA]: testCoin('ETH'),
  [CHAIN_IDS.POLYGON_AMOY]: testCoin('POL'),
  [CHAIN_IDS.SCROLL_SEPOLIA]: testCoin('ETH'),
  [CHAIN_IDS.SEPOLIA]: testCoin('SepoliaETH'),
  [CHAIN_IDS.TIVRA_GOERLI]: testCoin('TivraETH'),
  [CHAIN_IDS.TIVRA_SEPOLIA]: testCoin('TivraETH'),
};

const NON_EVM_COINS: Record<CaipChainId, Coin> = {
  [BtcScope.Mainnet]: { symbol: 'BTC', name: 'Bitcoin', coinType: 0, decimals: 8 },
  [SolScope.Mainnet]: { symbol: 'SOL', name: 'Solana', coinType: 501, decimals: 9 },
  [TrxScope.Mainnet]: { symbol: 'TRX', name: 'Tron', coinType: 195, decimals: 6 },
  [XlmScope.Pubnet]: { symbol: 'XLM', name: 'Stellar Lumens', coinType: 148, decimals: 7 },
};

/** The native coin of every chain that the wallet knows by itself. */
export const NATIVE_ASSETS: Readonly<Record<CaipChainId, NativeAsset>> = Object.fromEntries(
  Object.entries({ ...EVM_COINS, ...EVM_TEST_COINS, ...NON_EVM_COINS }).map(([chain, coin]) => {
    const { symbol, name, coinType, decimals = 18 } = coin as Coin;
    const chainId = formatChainIdToCaip(chain);
    return [chainId, { assetId: `${chainId}/slip44:${coinType}`, symbol, name, decimals }];
  }),
);

/** The id of the native coin of each EVM chain that the prices service knows. */
export const SPOT_PRICES_SUPPORT_INFO: Readonly<Record<Hex, CaipAssetType>> = Object.fromEntries(
  Object.entries(EVM_COINS).map(([chainId, { coinType }]) => [
    chainId,
    `${toEvmCaipChainId(chainId as Hex)}/slip44:${coinType}`,
  ]),
);

/** The native coin of a chain given in any form. Fails for a chain that `NATIVE_ASSETS` lacks. */
export function getNativeAssetForChainId(chainId: string | number): NativeAsset {
  const asset = NATIVE_ASSETS[formatChainIdToCaip(chainId)];
  if (!asset) throw new Error(`No native asset is known for chain ${chainId}`);
  return asset;
}

/** The address under which market data holds a chain's native coin. Balances hold it under the zero address. */
export function getNativeTokenAddress(chainId: string): Hex {
  return chainId === CHAIN_IDS.POLYGON ? POLYGON_NATIVE_TOKEN_ADDRESS : ZERO_ADDRESS;
}

/** Whether a token's address, or an asset id in its place, stands for a native coin. So does none at all. */
export function isNativeAddress(address: string | null | undefined): boolean {
  return !address || address === ZERO_ADDRESS || address.includes('/slip44:');
}
