import {
  isCaipAssetType,
  isNonEvmChainId,
  parseCaipAssetType,
  safeToChecksumAddress,
  ZERO_ADDRESS,
} from '@nembra/primitives';
import { NATIVE_DECIMALS } from '~/constants/tokens';
import type { TokenRecord } from '~/util/assets';

export type TokenDetailsValues = {
  contractAddress: string | null;
  tokenDecimal: number | null;
  /** Names of the token lists that contain the token. */
  tokenList: string | null;
};

/**
 * The token's details from the wallet's own records. `getTokenDetails` of `~/util/address` asks the contract instead.
 */
export function getTokenDetails(
  asset: TokenRecord,
  isNonEvmAsset: boolean,
  tokenContractAddress: string | undefined,
): TokenDetailsValues {
  const { address, chainId, decimals, aggregators } = asset;
  if (isNonEvmAsset) {
    const assetId = address.startsWith(chainId) ? address : `${chainId}/token:${address}`;
    const parsed = isCaipAssetType(assetId) ? parseCaipAssetType(assetId) : undefined;
    return {
      contractAddress: parsed && parsed.assetNamespace !== 'slip44' ? parsed.assetReference : null,
      tokenDecimal: decimals || null,
      tokenList: aggregators?.join(', ') || null,
    };
  }
  if (asset.isETH) return { contractAddress: ZERO_ADDRESS, tokenDecimal: NATIVE_DECIMALS, tokenList: '' };
  return {
    contractAddress: tokenContractAddress ?? null,
    tokenDecimal: decimals ?? null,
    tokenList: aggregators?.join(', ') ?? null,
  };
}

export function resolveTokenDetails(asset: TokenRecord): TokenDetailsValues {
  return getTokenDetails(asset, isNonEvmChainId(asset.chainId), safeToChecksumAddress(asset.address));
}

export function resolveTokenContractAddress(asset: TokenRecord): string | null {
  return resolveTokenDetails(asset).contractAddress;
}

/** The address to show and copy. Null for a native coin: tokens sent to its placeholder address would be lost. */
export function getShownContractAddress(asset: TokenRecord): string | null {
  return asset.isNative ? null : resolveTokenContractAddress(asset);
}

export function isTronNativeToken({ ticker, chainId }: Pick<TokenRecord, 'ticker' | 'chainId'>): boolean {
  return ticker === 'TRX' && chainId.startsWith('tron:');
}
