import { parseAbi } from 'viem';

/** VORN, the settlement token and the payment assets are plain ERC-20 tokens. */
export { erc20Abi as VORN_TOKEN_ABI } from 'viem';

export const VORN_STAKING_ABI = parseAbi([
  'function stake(uint256 amount)',
  'function enableAutoCompound(uint256 amount, uint256 interval)',
  'function disableAutoCompound()',
  'function compound()',
  'function withdraw(uint256 amount)',
  'function getReward()',
  'function exit()',
]);

/** Sells VORN for USDT from its own reserve. The fee is kept back from the VORN. */
export const VORN_EXCHANGE_ABI = parseAbi([
  'function buyVORN(uint256 paymentAmount, uint256 minimumVorn, address recipient, uint256 deadline)',
  'function tradingPaused() view returns (bool)',
  'function paymentToken() view returns (address)',
  'function vornToken() view returns (address)',
  'function grossVornFor(uint256 paymentAmount) view returns (uint256)',
  'function feeVornFor(uint256 paymentAmount) view returns (uint256)',
]);
