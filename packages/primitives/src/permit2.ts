import type { Hex } from './hex';

/** The Permit2 contract, on every EVM chain. It moves tokens only as their owner signs or allows there. */
export const PERMIT2_ADDRESS: Hex = '0x000000000022D473030F116dDEE9F6B43aC78BA3';
