import type { Hex } from './hex';

/**
 * The Permit2 contract, which is at this address on every EVM chain. It moves tokens only with the owner's signature
 * or allowance.
 */
export const PERMIT2_ADDRESS: Hex = '0x000000000022D473030F116dDEE9F6B43aC78BA3';
