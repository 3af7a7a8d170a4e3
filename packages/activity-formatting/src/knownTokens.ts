/*
 * Names and identifies tokens without asking the chain or the account. A contract address is first
 * compared with the chain's wrapped coin and then looked up by asset id in a fixed table, and the
 * description found can be given a direction to become a token amount. A chain's own coin is
 * described separately, under the zero address, and the check for native ids accepts that form as
 * well.
 */
import {
  type CaipChainId,
  getHexEvmChainId,
  isSameHex,
  NATIVE_ASSETS,
  toAssetId,
  ZERO_ADDRESS,
} from '@nembra/primitives';
import { nativeTokenDecimals, swapsWrappedTokensAddresses } from './constants';
import type { ActivityDirection, ActivityTokenAmount, TokenMetadata } from './types';
import { withoutAbsent } from './values';

/**
 * Written in lower case, because `isPredictionsDollar` lowers the id before it compares. Both ids
 * also serve as keys of the table below.
 */
const POLYGON_USDCE = 'eip155:137/erc20:0x2791bca1f2de4661ed88a30c99a7a9449aa84174';
const POLYGON_PUSD = 'eip155:137/erc20:0xc011a7e12a19f7b1f670d46f03b03f3342e82dfb';

/** Well-known tokens by asset id, whose names are needed even when the account no longer holds them. */
const KNOWN_TOKENS: Readonly<Record<string, Required<TokenMetadata>>> = {
  'eip155:1/erc20:0xa0b86991c6218b36c1d19d4a2e9eb0ce3606eb48': { symbol: 'USDC', decimals: 6 },
  'eip155:1/erc20:0xdac17f958d2ee523a2206206994597c13d831ec7': { symbol: 'USDT', decimals: 6 },
  'eip155:1/erc20:0x6b175474e89094c44da98b954eedeac495271d0f': { symbol: 'DAI', decimals: 18 },
  'eip155:1/erc20:0x2260fac5e5542a773aa44fbcfedf7c193bc2c599': { symbol: 'WBTC', decimals: 8 },
  'eip155:10/erc20:0x0b2c639c533813f4aa9d7837caf62653d097ff85': { symbol: 'USDC', decimals: 6 },
  'eip155:56/erc20:0x55d398326f99059ff775485246999027b3197955': { symbol: 'USDT', decimals: 18 },
  'eip155:137/erc20:0x3c499c542cef5e3811e1192ce70d8cc03d5c3359': { symbol: 'USDC', decimals: 6 },
  [POLYGON_USDCE]: { symbol: 'USDC.e', decimals: 6 },
  [POLYGON_PUSD]: { symbol: 'pUSD', decimals: 6 },
  'eip155:8453/erc20:0x833589fcd6edb6e08f4c7c32d4f71b54bda02913': { symbol: 'USDC', decimals: 6 },
  'eip155:42161/erc20:0xaf88d065e77c8cc2239327c5edb3a432268e5831': { symbol: 'USDC', decimals: 6 },
};

/** The name of a dollar at predictions, where it is kept in one token and paid out in another. */
export const PREDICTIONS_DOLLAR = 'USDC';

/**
 * Capital letters in the address don't matter, and a missing id gives false.
 */
export const isPredictionsDollar = (assetId = ''): boolean =>
  [POLYGON_PUSD, POLYGON_USDCE].includes(assetId.toLowerCase());

export type AssetDescription = TokenMetadata & { assetId?: string };

/**
 * Returns `undefined` for a token that is neither the wrapped coin nor in the table, so callers
 * need another source for its name.
 */
export function getKnownTokenMetadata(chainId: CaipChainId, address: string | undefined): AssetDescription | undefined {
  const assetId = address && toAssetId(address, chainId);
  if (!assetId) return undefined;
  // If the chain's coin isn't listed, a wrapped coin is still looked up in the table.
  const coin = isWrappedNativeToken(chainId, address) ? NATIVE_ASSETS[chainId] : undefined;
  // The name of a wrapped coin is derived, not stored: a coin with the symbol ETH gives WETH, with
  // the same decimals.
  const known = coin ? { symbol: `W${coin.symbol}`, decimals: coin.decimals } : KNOWN_TOKENS[assetId];
  // The table holds only symbol and decimals, so the id is added here.
  return known && { ...known, assetId };
}

export function getTokenMetadataFromKnownToken(
  address: string | undefined,
  direction: ActivityDirection,
  chainId: CaipChainId,
): ActivityTokenAmount | undefined {
  const known = getKnownTokenMetadata(chainId, address);
  return known && { direction, ...known };
}

export function isWrappedNativeToken(chainId: CaipChainId, address: string | undefined): boolean {
  const hexChainId = getHexEvmChainId(chainId);
  // A chain without a hex EVM id has no entry among the wrapped coins, and the answer is false.
  return hexChainId !== undefined && isSameHex(swapsWrappedTokensAddresses[hexChainId], address);
}

/** Describes a chain's coin, also for chains that the user has added. */
export function describeNativeAsset(chainId: CaipChainId, symbol?: string): AssetDescription {
  // This is `undefined` for a chain that isn't listed. Then the symbol can come only from the
  // caller, and the decimals fall back to the default of 18. A symbol from the caller also wins
  // over a listed one.
  const coin = NATIVE_ASSETS[chainId];
  return withoutAbsent({
    symbol: symbol ?? coin?.symbol,
    decimals: coin?.decimals ?? nativeTokenDecimals,
    assetId: toAssetId(ZERO_ADDRESS, chainId),
  });
}

export function isNativeAssetId(assetId: string | undefined): boolean {
  // A coin can be written in three ways: under slip44, as in "eip155:1/slip44:60", under native,
  // or as a token at the zero address, the address `describeNativeAsset` uses. An unknown id isn't
  // taken for a coin.
  return assetId !== undefined && (/\/(slip44|native):/.test(assetId) || assetId.endsWith(`:${ZERO_ADDRESS}`));
}
