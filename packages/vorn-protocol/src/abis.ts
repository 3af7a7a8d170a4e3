import { parseAbi } from 'viem';

/** VORN, the settlement token and the payment assets are standard ERC-20 tokens. */
export { erc20Abi as VORN_TOKEN_ABI } from 'viem';

export const VORN_STAKING_ABI = parseAbi([
  'function stake(uint256 amount)',
  'function enableAutoCompound(uint256 amount, uint256 interval)',
  'function disableAutoCompound()',
  'function compound()',
  'function withdraw(uint256 amount)',
  'function getReward()',
  'function exit()',
  'function paused() view returns (bool)',
  'function accountOf(address owner) view returns (uint256 staked, uint256 reward, bool isAutomatic, uint256 minimum, uint256 interval, uint256 compoundedAt)',
  'event Staked(address indexed owner, uint256 amount)',
  'event Withdrawn(address indexed owner, uint256 amount)',
  'event RewardPaid(address indexed owner, uint256 amount)',
  'event Compounded(address indexed owner, uint256 amount)',
]);

/**
 * Converts dollar balances of the back end to VORN. From version 5 on, "redeem" keeps the VORN in the contract until
 * "withdrawToWallet"; before that, "withdraw" sends it at once.
 */
export const VORN_DAILY_POOL_ABI = parseAbi([
  'struct Snapshot { uint256 version; bool migrationOpen; uint256 feeMode; uint256 feeVersion; uint256 feeWei; address feeRecipient; uint256 balanceUWad; uint256 sourceAvailableUWad; uint256 priceUWad; uint256 reserveVORN; uint256 withdrawableVORN; bool needsAdvance; }',
  'function snapshotOf(address owner, uint256 amountUWad) view returns (Snapshot)',
  'function redeem(uint256 amountUWad, uint256 vornAmount, uint256 maxSteps, uint256 feeVersion) payable',
  'function withdraw(uint256 amountUWad, uint256 vornAmount, uint256 maxSteps, uint256 feeVersion) payable',
  'function withdrawToWallet(uint256 vornAmount)',
  'function advanceWithdrawalCursor(address owner, uint256 maxSteps)',
  'event Redeemed(address indexed owner, uint256 amountUWad, uint256 vornAmount, uint256 feeWei)',
  'event WithdrawnToWallet(address indexed owner, uint256 vornAmount)',
]);

/** Sells VORN for USDT from its own reserve. The fee is deducted from the VORN. */
export const VORN_EXCHANGE_ABI = parseAbi([
  'function buyVORN(uint256 paymentAmount, uint256 minimumVorn, address recipient, uint256 deadline)',
  'function tradingPaused() view returns (bool)',
  'function paymentToken() view returns (address)',
  'function vornToken() view returns (address)',
  'function grossVornFor(uint256 paymentAmount) view returns (uint256)',
  'function feeVornFor(uint256 paymentAmount) view returns (uint256)',
]);
