/*
 * Holds the signatures for encoding calls. They declare no return types, since answers are decoded
 * separately and a function's selector doesn't depend on them.
 */
import { parseAbi } from 'viem';

export const abi = parseAbi([
  'function name()',
  'function symbol()',
  'function decimals()',
  'function totalSupply()',
  'function balanceOf(address owner)',
  'function balanceOf(address owner, uint256 id)',
  'function allowance(address owner, address spender)',
  'function supportsInterface(bytes4 id)',
  'function ownerOf(uint256 id)',
  'function tokenURI(uint256 id)',
  'function uri(uint256 id)',
]);
