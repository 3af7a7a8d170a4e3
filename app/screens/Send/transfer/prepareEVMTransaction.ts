import { type Hex, isNonEvmChainId, toHex } from '@nembra/primitives';
import { NATIVE_DECIMALS, TokenStandard } from '~/constants/tokens';
import type { SendAsset } from '../types';
import { toTokenMinimalUnit } from './amounts';
import { isNativeToken } from './isNativeToken';
import { generateERC20TransferData, generateERC721TransferData, generateERC1155TransferData } from './transferData';

/** `value` is in whole units, as decimal text. */
export type Payment = { from: Hex; to: Hex; value?: string };

/** Builds the transaction that transfers an asset. Throws for a token whose decimals are not known. */
export function prepareEVMTransaction(
  asset: SendAsset,
  payment: Payment,
): { from: Hex; to: Hex; value: Hex; data: Hex } {
  const { from, to, value = '0' } = payment;
  if (isNativeToken(asset)) return { from, to, value: toHex(toTokenMinimalUnit(value, NATIVE_DECIMALS)), data: '0x' };
  return { from, to: asset.address as Hex, value: '0x0', data: encodeTransfer(asset, payment) };
}

/** Undefined if the token does not return its decimals: a guess could send a trillion times too much. */
export function getAssetDecimals(asset: SendAsset): number | undefined {
  if (isNonEvmChainId(asset.chainId ?? '')) return asset.decimals;
  if (isNativeToken(asset)) return NATIVE_DECIMALS;
  return isCollectible(asset) ? 0 : asset.decimals;
}

export const isCollectible = ({ standard }: SendAsset) =>
  standard === TokenStandard.ERC721 || standard === TokenStandard.ERC1155;

function encodeTransfer({ standard, decimals, tokenId = '0' }: SendAsset, { from, to, value }: Payment): Hex {
  const transfer = { fromAddress: from, toAddress: to, tokenId };
  if (standard === TokenStandard.ERC721) return generateERC721TransferData(transfer);
  if (standard === TokenStandard.ERC1155) {
    return generateERC1155TransferData({ ...transfer, amount: toHex(toTokenMinimalUnit(value ?? '1', 0)) });
  }
  const units = toTokenMinimalUnit(value ?? '0', decimals ?? Number.NaN);
  return generateERC20TransferData({ toAddress: to, amount: toHex(units) });
}
