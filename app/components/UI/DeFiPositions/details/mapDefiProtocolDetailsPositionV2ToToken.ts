/*
 * Turns a DeFi position into the flat shape that a token row draws. The chain id is converted
 * first, because the address conversion works on the converted id. The balance changes from text
 * to a number, while the market value passes through and may stay undefined.
 */
import type { DeFiPosition } from '@nembra/defi-positions-controller';
import {
  formatChainIdToHex,
  getNativeTokenAddress,
  isCaipAssetType,
  isCaipChainId,
  isNonEvmChainId,
  parseCaipAssetType,
  toChecksumAddress,
} from '@nembra/primitives';

export const PositionTypes = ['supply', 'stake', 'borrow', 'reward'] as const;

export type DeFiPositionToken = {
  key: string;
  address: string;
  name: string;
  symbol: string;
  iconUrl: string;
  balance: number;
  marketValue: number | undefined;
  chainId: string;
  isNative: boolean;
  positionType: DeFiPosition['positionType'];
};

/** Converts a position to a row of a token list. */
export function mapDefiProtocolDetailsPositionV2ToToken(position: DeFiPosition): DeFiPositionToken {
  const { groupId, poolAddress, assetId, positionType, name, symbol, tokenImage, balance, marketValue } = position;
  const chainId = toTokenCellChainId(position.chainId);
  // Text that doesn't start with a number gives NaN, which becomes 0 below, as an infinite amount
  // does. "12.5" gives 12.5.
  const amount = Number.parseFloat(balance);
  return {
    key: `${groupId}-${poolAddress}-${assetId}-${positionType}`,
    address: toTokenCellAddress(assetId, chainId),
    name,
    symbol,
    iconUrl: tokenImage ?? '',
    balance: Number.isFinite(amount) ? amount : 0,
    marketValue,
    chainId,
    isNative: isCaipAssetType(assetId) && parseCaipAssetType(assetId).assetNamespace === 'slip44',
    positionType,
  };
}

/**
 * Only EVM ids in CAIP form are converted to hex. Other ids are returned as they came.
 */
const toTokenCellChainId = (chainId: string): string =>
  isCaipChainId(chainId) && !isNonEvmChainId(chainId) ? formatChainIdToHex(chainId) : chainId;

/**
 * A `slip44` asset gets its chain's native token address, and an `erc20` asset its checksummed
 * contract address. In the other cases, including non-EVM chains, the asset id itself serves as
 * the address.
 */
function toTokenCellAddress(assetId: string, chainId: string): string {
  if (isNonEvmChainId(chainId) || !isCaipAssetType(assetId)) return assetId;
  const { assetNamespace, assetReference } = parseCaipAssetType(assetId);
  if (assetNamespace === 'slip44') return getNativeTokenAddress(formatChainIdToHex(chainId));
  return assetNamespace === 'erc20' ? toChecksumAddress(assetReference) : assetId;
}
