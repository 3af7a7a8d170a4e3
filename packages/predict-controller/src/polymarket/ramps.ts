/*
 * Builds the pair of calls with which a wallet swaps one collateral token for the other. The first
 * call approves the ramp contract for exactly the amount and the second makes the ramp convert it,
 * so they have to run in the order of the array. Nothing is sent from here.
 */
import type { Hex } from '@nembra/primitives';
import { encodeFunctionData, parseAbi } from 'viem';
import { encodeApprove } from './chain';
import { MATIC_CONTRACTS_V2 } from './contracts';

const RAMP_ABI = parseAbi([
  'function wrap(address asset, address recipient, uint256 amount)',
  'function unwrap(address asset, address recipient, uint256 amount)',
]);
const { collateral, legacyCollateral, offRamp, onRamp } = MATIC_CONTRACTS_V2;

/**
 * `amount` is in the token's smallest unit and goes unchanged into both the approval and the
 * conversion.
 */
type Move = { recipient: Hex; amount: bigint };
export type WalletCall = { to: Hex; data: Hex };

/** Converts the caller's USDC.e to pUSD. */
export const buildWrapCalls = ({ recipient, amount }: Move): WalletCall[] => [
  { to: legacyCollateral, data: encodeApprove({ spender: onRamp, amount }) },
  {
    to: onRamp,
    data: encodeFunctionData({ abi: RAMP_ABI, functionName: 'wrap', args: [legacyCollateral, recipient, amount] }),
  },
];

/** Converts the caller's pUSD to USDC.e. */
export const buildUnwrapCalls = ({ recipient, amount }: Move): WalletCall[] => [
  { to: collateral, data: encodeApprove({ spender: offRamp, amount }) },
  {
    to: offRamp,
    data: encodeFunctionData({ abi: RAMP_ABI, functionName: 'unwrap', args: [legacyCollateral, recipient, amount] }),
  },
];
