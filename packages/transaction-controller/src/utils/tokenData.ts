/*
 * Decodes the calldata of common token calls into a method name and a record of arguments keyed by
 * parameter name, underscore included, such as `_to`. Data that is missing, too short or not
 * decodable with these signatures gives undefined instead of an error, so a caller can try it on
 * any calldata.
 */
import type { Hex } from '@nembra/primitives';
import { decodeFunctionData, parseAbi } from 'viem';

/** The methods of the token standards that the wallet decodes. */
const TOKEN_METHODS_ABI = parseAbi([
  'function transfer(address _to, uint256 _value)',
  'function transferFrom(address _from, address _to, uint256 _value)',
  'function approve(address _spender, uint256 _value)',
  'function increaseAllowance(address _spender, uint256 _value)',
  'function setApprovalForAll(address _operator, bool _approved)',
  'function safeTransferFrom(address _from, address _to, uint256 _tokenId)',
  'function safeTransferFrom(address _from, address _to, uint256 _tokenId, bytes _data)',
  'function safeTransferFrom(address _from, address _to, uint256 _id, uint256 _value, bytes _data)',
  'function safeBatchTransferFrom(address _from, address _to, uint256[] _ids, uint256[] _values, bytes _data)',
]);

export type TokenCall = { name: string; args: Record<string, unknown> };

/** The named arguments of a token-standard call, or undefined for any other data. */
export function parseStandardTokenTransactionData(data: string | undefined): TokenCall | undefined {
  // Ten characters are "0x" and the four-byte selector; anything shorter cannot name a method.
  if (!data || data.length < 10) return undefined;
  try {
    const { functionName, args } = decodeFunctionData({ abi: TOKEN_METHODS_ABI, data: data as Hex });
    // `safeTransferFrom` exists with three, four and five inputs. The argument count picks the
    // right one; by name alone, the fourth argument of the longest form would lose its `_value`
    // key.
    const method = TOKEN_METHODS_ABI.find(({ name, inputs }) => name === functionName && inputs.length === args.length);
    const names = method?.inputs.map(({ name }) => name) ?? [];
    return { name: functionName, args: Object.fromEntries(names.map((name, index) => [name, args[index]])) };
  } catch {
    return undefined;
  }
}
