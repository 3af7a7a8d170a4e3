import { BtcScope, SolScope, TrxScope, XlmScope } from './accounts';
import { type CaipAssetType, type CaipChainId, toEvmCaipChainId } from './caip';
import { formatChainIdToCaip } from './chainIdForms';
import type { Hex } from './hex';
import { CHAIN_IDS, isTestNetwork, KNOWN_NETWORKS } from './networks';

export const ZERO_ADDRESS: Hex = '0x0000000000000000000000000000000000000000';
const POLYGON_NATIVE_TOKEN_ADDRESS: Hex = '0x0000000000000000000000000000000000001010';

export type NativeAsset = { assetId: CaipAssetType; symbol: string; name: string; decimals: number };

const FOREIGN_COINS: Readonly<Record<CaipChainId, NativeAsset>> = {
  [BtcScope.Mainnet]: { assetId: `${BtcScope.Mainnet}/slip44:0`, symbol: 'BTC', name: 'Bitcoin', decimals: 8 },
  [SolScope.Mainnet]: { assetId: `${SolScope.Mainnet}/slip44:501`, symbol: 'SOL', name: 'Solana', decimals: 9 },
  [TrxScope.Mainnet]: { assetId: `${TrxScope.Mainnet}/slip44:195`, symbol: 'TRX', name: 'Tron', decimals: 6 },
  [XlmScope.Pubnet]: { assetId: `${XlmScope.Pubnet}/slip44:148`, symbol: 'XLM', name: 'Stellar Lumens', decimals: 7 },
};

/** The native coin of every chain that the wallet knows. */
export const NATIVE_ASSETS: Readonly<Record<CaipChainId, NativeAsset>> = {
  ...Object.fromEntries(
    KNOWN_NETWORKS.flatMap(({ chainId, coin }) => {
      if (coin?.coinType === undefined) return [];
      const { symbol, name = symbol, coinType } = coin;
      const caipChainId = toEvmCaipChainId(chainId);
      return [[caipChainId, { assetId: `${caipChainId}/slip44:${coinType}`, symbol, name, decimals: 18 }]];
    }),
  ),
  ...FOREIGN_COINS,
};

/** The id of the native coin of each EVM chain that the prices service knows. */
export const SPOT_PRICES_SUPPORT_INFO: Readonly<Record<Hex, CaipAssetType>> = Object.fromEntries(
  KNOWN_NETWORKS.flatMap((network) => {
    const asset = NATIVE_ASSETS[toEvmCaipChainId(network.chainId)];
    return asset && !isTestNetwork(network) ? [[network.chainId, asset.assetId]] : [];
  }),
);

/** The native coin of a chain that is given in any form. Throws for a chain that `NATIVE_ASSETS` lacks. */
export function getNativeAssetForChainId(chainId: string | number): NativeAsset {
  const asset = NATIVE_ASSETS[formatChainIdToCaip(chainId)];
  if (!asset) throw new Error(`No native asset is known for chain ${chainId}`);
  return asset;
}

/** The address of a chain's native coin in market data. Balances use the zero address. */
export function getNativeTokenAddress(chainId: string): Hex {
  return chainId === CHAIN_IDS.POLYGON ? POLYGON_NATIVE_TOKEN_ADDRESS : ZERO_ADDRESS;
}

/** Whether a token address or an asset id stands for a native coin. A missing address does too. */
export function isNativeAddress(address: string | null | undefined): boolean {
  return !address || address === ZERO_ADDRESS || address.includes('/slip44:');
}
