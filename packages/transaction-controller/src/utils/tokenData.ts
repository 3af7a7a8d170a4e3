import type { Hex } from '@nembra/primitives';
import { decodeFunctionData, parseAbi } from 'viem';

/** The calls of the token standards that the wallet knows by name. */
export const TOKEN_METHODS_ABI = parseAbi([
  'function transfer(address to, uint256 value)',
  'function transferFrom(address from, address to, uint256 value)',
  'function approve(address spender, uint256 value)',
  'function increaseAllowance(address spender, uint256 addedValue)',
  'function setApprovalForAll(address operator, bool approved)',
  'function safeTransferFrom(address from, address to, uint256 tokenId)',
  'function safeTransferFrom(address from, address to, uint256 tokenId, bytes data)',
  'function safeTransferFrom(address from, address to, uint256 id, uint256 amount, bytes data)',
  'function safeBatchTransferFrom(address from, address to, uint256[] ids, uint256[] amounts, bytes data)',
]);

export type TokenCall = { name: string; args: Record<string, unknown> };

/** The named arguments of a token-standard call, or nothing for any other data. */
export function parseStandardTokenTransactionData(data: string | undefined): TokenCall | undefined {
  if (!data || data.length < 10) return undefined;
  try {
    const { functionName, args } = decodeFunctionData({ abi: TOKEN_METHODS_ABI, data: data as Hex });
    const method = TOKEN_METHODS_ABI.find(({ name, inputs }) => name === functionName && inputs.length === args.length);
    const names = method?.inputs.map(({ name }) => name) ?? [];
    return { name: functionName, args: Object.fromEntries(names.map((name, index) => [name, args[index]])) };
  } catch {
    return undefined;
  }
}
