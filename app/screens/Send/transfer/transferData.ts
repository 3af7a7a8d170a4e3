import { type Hex, toChecksumAddress } from '@nembra/primitives';
import { encodeFunctionData, erc20Abi, erc721Abi, erc1155Abi } from 'viem';

type NftTransfer = { fromAddress: string; toAddress: string; tokenId: string };

/** `amount` is in the smallest unit, as hex text. */
export function generateERC20TransferData({ toAddress, amount }: { toAddress: string; amount: Hex }): Hex {
  return encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [read(toAddress), BigInt(amount)] });
}

export function generateERC721TransferData({ fromAddress, toAddress, tokenId }: NftTransfer): Hex {
  const args = [read(fromAddress), read(toAddress), BigInt(tokenId)] as const;
  return encodeFunctionData({ abi: erc721Abi, functionName: 'transferFrom', args });
}

export function generateERC1155TransferData({
  fromAddress,
  toAddress,
  tokenId,
  amount,
  data = '0x',
}: NftTransfer & { amount: Hex; data?: Hex }): Hex {
  const args = [read(fromAddress), read(toAddress), BigInt(tokenId), BigInt(amount), data] as const;
  return encodeFunctionData({ abi: erc1155Abi, functionName: 'safeTransferFrom', args });
}

const read = (address: string) => toChecksumAddress(address.startsWith('0x') ? address : `0x${address}`);
