/*
 * Builds unsigned transactions for the VORN token and the staking contract. Each builder validates
 * its addresses and any amount, encodes the call and wraps it with the chain id. Nothing is sent
 * or read from the chain here, so balances and allowances are not checked. Invalid input throws
 * before a transaction exists.
 */
import { type Hex, isValidHexAddress, MAX_UINT256 } from '@nembra/primitives';
import { VORN_STAKING_ABI, VORN_TOKEN_ABI, type VornPublicConfig } from '@nembra/vorn-protocol';
import { encodeFunctionData } from 'viem';

/**
 * The value is fixed at zero, as these calls send no native currency. Token amounts travel inside
 * the data.
 */
export type VornTransactionParams = { from: Hex; to: Hex; chainId: Hex; data: Hex; value: '0x0' };

/**
 * 365 days of 86,400 seconds make 31,536,000 seconds.
 */
const LONGEST_INTERVAL_SECONDS = 365 * 86_400;

export function buildVornApproveTransaction(config: VornPublicConfig, from: string, amount: bigint) {
  const sender = requireAddress(from, 'sender');
  const to = requireAddress(config.vornToken, 'token');
  // The approval is sent to the token contract, and the staking contract is its spender. Swapping
  // the two would address the call to the wrong contract.
  const args = [requireAddress(config.stakingAddress, 'staking contract'), requirePositive(amount)] as const;
  const data = encodeFunctionData({ abi: VORN_TOKEN_ABI, functionName: 'approve', args });
  return toTransaction(sender, to, config.chainHex, data);
}

export function buildVornStakeTransaction(config: VornPublicConfig, from: string, amount: bigint) {
  const [sender, to] = [requireAddress(from, 'sender'), requireAddress(config.stakingAddress, 'staking contract')];
  const args = [requirePositive(amount)] as const;
  const data = encodeFunctionData({ abi: VORN_STAKING_ABI, functionName: 'stake', args });
  return toTransaction(sender, to, config.chainHex, data);
}

/** `interval` is in seconds. */
export function buildVornEnableAutoCompoundTransaction(
  config: VornPublicConfig,
  from: string,
  amount: bigint,
  interval: number,
) {
  const [sender, to] = [requireAddress(from, 'sender'), requireAddress(config.stakingAddress, 'staking contract')];
  requirePositive(amount);
  // Both ends are allowed: 0 and 31,536,000 pass, while 31,536,001, -1, 0.5 and NaN throw. The
  // check has to precede the conversion below, since BigInt throws its own RangeError for a
  // fraction.
  if (!Number.isSafeInteger(interval) || interval < 0 || interval > LONGEST_INTERVAL_SECONDS) {
    throw new Error('Invalid VORN auto-compound interval');
  }
  const args = [amount, BigInt(interval)] as const;
  const data = encodeFunctionData({ abi: VORN_STAKING_ABI, functionName: 'enableAutoCompound', args });
  return toTransaction(sender, to, config.chainHex, data);
}

export function buildVornWithdrawTransaction(config: VornPublicConfig, from: string, amount: bigint) {
  const [sender, to] = [requireAddress(from, 'sender'), requireAddress(config.stakingAddress, 'staking contract')];
  const args = [requirePositive(amount)] as const;
  const data = encodeFunctionData({ abi: VORN_STAKING_ABI, functionName: 'withdraw', args });
  return toTransaction(sender, to, config.chainHex, data);
}

/** Builds a staking call without an amount. */
export function buildVornStakingCall(
  config: VornPublicConfig,
  from: string,
  functionName: 'disableAutoCompound' | 'compound' | 'getReward' | 'exit',
) {
  const [sender, to] = [requireAddress(from, 'sender'), requireAddress(config.stakingAddress, 'staking contract')];
  // Without arguments, the data is just the four-byte function selector.
  return toTransaction(sender, to, config.chainHex, encodeFunctionData({ abi: VORN_STAKING_ABI, functionName }));
}

/**
 * Takes the token and the chain id directly instead of a configuration, so it also serves other
 * tokens with the standard transfer function.
 */
export function buildVornTokenTransferTransaction(
  token: string,
  from: string,
  recipient: string,
  amount: bigint,
  chainId: Hex,
) {
  // The transaction goes to the token contract. The recipient appears only in the encoded
  // arguments.
  const [to, sender] = [requireAddress(token, 'transfer token'), requireAddress(from, 'transfer sender')];
  const args = [requireAddress(recipient, 'transfer recipient'), requirePositive(amount)] as const;
  const data = encodeFunctionData({ abi: VORN_TOKEN_ABI, functionName: 'transfer', args });
  return toTransaction(sender, to, chainId, data);
}

/**
 * The role only completes the error text, for example 'Invalid VORN sender address'.
 */
export function requireAddress(value: string | undefined, role: string): Hex {
  if (!isValidHexAddress(value)) throw new Error(`Invalid VORN ${role} address`);
  // Lower case, because the encoder rejects a wrong checksum, while addresses are compared case-insensitively.
  return value.toLowerCase() as Hex;
}

export function requirePositive(amount: bigint): bigint {
  // The upper bound is the largest uint256, which itself still passes. 0n and negative amounts
  // throw.
  if (amount <= 0n || amount > MAX_UINT256) throw new Error('VORN amount must be greater than zero');
  return amount;
}

function toTransaction(from: Hex, to: Hex, chainId: Hex, data: Hex): VornTransactionParams {
  return { from, to, chainId, data, value: '0x0' };
}
