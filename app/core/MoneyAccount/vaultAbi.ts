import { parseAbi } from 'viem';

export const tellerAbi = parseAbi([
  'function accountant() view returns (address)',
  'function deposit(address depositAsset, uint256 depositAmount, uint256 minimumMint) payable returns (uint256 shares)',
  'function withdraw(address withdrawAsset, uint256 shareAmount, uint256 minimumAssets, address to) returns (uint256 assetsOut)',
]);

export const lensAbi = parseAbi([
  'function previewDeposit(address depositAsset, uint256 depositAmount, address boringVault, address accountant) view returns (uint256 shares)',
]);

export const accountantAbi = parseAbi([
  'function getRate() view returns (uint256 rate)',
  'function base() view returns (address)',
]);
