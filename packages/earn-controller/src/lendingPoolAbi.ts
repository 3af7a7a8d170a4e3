/*
 * Describes the pool's supply and withdraw calls as a typed ABI; readLendingDeposit takes the
 * asset and amount from it by position, so the parameter order matters.
 */
import { parseAbi } from 'viem';

export const lendingPoolAbi = parseAbi([
  'function supply(address asset, uint256 amount, address onBehalfOf, uint16 referralCode)',
  'function withdraw(address asset, uint256 amount, address to) returns (uint256)',
]);
