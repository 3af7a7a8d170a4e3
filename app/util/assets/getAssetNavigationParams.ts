/*
 * Turns a trending token, known by its CAIP-19 id, into the parameters of its page. The id is
 * split into chain and asset, and the two are written differently for EVM chains and others. The
 * original id is passed along as well.
 */
import { CHAIN_IDS, getHexEvmChainId, isCaipAssetType, type Json, parseCaipAssetType } from '@nembra/primitives';
import { NATIVE_SWAPS_TOKEN_ADDRESS } from '~/constants/assets';
import { getTrendingTokenImageUrl } from './tokenImageUrls';
import type { RwaData, TokenI } from './types';

/** A token from a list of trending tokens, which the user may not hold. */
export type TrendingAsset = Pick<TokenI, 'symbol' | 'name' | 'decimals'> & {
  assetId: string;
  /**
   * Percentages as text, such as "-1.5"; the page gets only the 24-hour one, as a number.
   */
  priceChangePct?: { m5?: string; h1?: string; h6?: string; h24?: string };
  rwaData?: RwaData;
  securityData?: Json;
};

export type AssetNavigationParams = Omit<TokenI, 'balance'> & {
  source: string;
  isFromTrending: true;
  pricePercentChange1d?: number;
  securityData?: Json;
  transactionActiveAbTests?: Json[];
};

/**
 * The route parameters of a trending token's page. Undefined for an invalid asset id, which a stored list may contain.
 */
export function getAssetNavigationParams(
  { assetId, symbol, name, decimals, priceChangePct, rwaData, securityData }: TrendingAsset,
  source: string,
  transactionActiveAbTests: Json[] = [],
): AssetNavigationParams | undefined {
  if (!isCaipAssetType(assetId)) return undefined;
  const { chainId, assetNamespace, assetReference } = parseCaipAssetType(assetId);
  // Undefined outside EVM chains. There the page gets the CAIP chain id and the whole asset id as
  // the address, while `eip155:137` becomes 0x89.
  const hexChainId = getHexEvmChainId(chainId);
  const isNative = assetNamespace === 'slip44';
  // In `eip155:1/slip44:60` the reference 60 is a coin type and not a contract address, so a
  // native coin gets the swaps placeholder address.
  const evmAddress = isNative ? NATIVE_SWAPS_TOKEN_ADDRESS : assetReference;
  return {
    address: hexChainId ? evmAddress : assetId,
    chainId: hexChainId ?? chainId,
    caipAssetId: assetId,
    symbol,
    name,
    decimals,
    image: getTrendingTokenImageUrl(assetId),
    pricePercentChange1d: priceChangePct?.h24 ? Number.parseFloat(priceChangePct.h24) : undefined,
    isNative,
    isETH: isNative && hexChainId === CHAIN_IDS.MAINNET,
    isFromTrending: true,
    source,
    rwaData,
    securityData,
    ...(transactionActiveAbTests.length > 0 && { transactionActiveAbTests }),
  };
}
