import { parseAbi } from 'viem';

export const vaultAbi = parseAbi([
  'function deposit(address receiver, address referrer) payable returns (uint256 shares)',
  'function enterExitQueue(uint256 shares, address receiver) returns (uint256 positionTicket)',
  'function claimExitedAssets(uint256 positionTicket, uint256 timestamp, uint256 exitQueueIndex)',
  'function calculateExitedAssets(address receiver, uint256 positionTicket, uint256 timestamp, uint256 exitQueueIndex) view returns (uint256 leftShares, uint256 exitedShares, uint256 exitedAssets)',
  'function multicall(bytes[] calls)',
  'function getShares(address owner) view returns (uint256)',
  'function convertToAssets(uint256 shares) view returns (uint256)',
  'function convertToShares(uint256 assets) view returns (uint256)',
]);
