import type { Hex } from '@nembra/primitives';
import { decodeFunctionData, parseAbi, slice } from 'viem';

/**
 * The bridge's deposit functions. The older one takes addresses, the newer one bytes32 words, which also fit addresses
 * of other chains.
 */
const DEPOSIT_ABI = parseAbi([
  'function depositV3(address depositor, address recipient, address inputToken, address outputToken, uint256 inputAmount, uint256 outputAmount, uint256 destinationChainId, address exclusiveRelayer, uint32 quoteTimestamp, uint32 fillDeadline, uint32 exclusivityParameter, bytes message)',
  'function deposit(bytes32 depositor, bytes32 recipient, bytes32 inputToken, bytes32 outputToken, uint256 inputAmount, uint256 outputAmount, uint256 destinationChainId, bytes32 exclusiveRelayer, uint32 quoteTimestamp, uint32 fillDeadline, uint32 exclusivityParameter, bytes message)',
]);

/**
 * The recipient of a deposit on the other chain. Undefined for other calls, and for deposits with a message: there a
 * contract receives the money first.
 */
export function readDepositRecipient(data: Hex): Hex | undefined {
  try {
    const { args } = decodeFunctionData({ abi: DEPOSIT_ABI, data });
    return args[11] === '0x' ? slice(args[1], -20) : undefined;
  } catch {
    return undefined;
  }
}
