import { type Hex, KNOWN_NETWORKS } from '@nembra/primitives';

// Method ids: the first four bytes of a call.
export const supplyMethodIds = ['0x617ba037', '0xa1903eab', '0x8a99b4f2', '0xfa4bbb71'];
export const withdrawMethodIds = ['0x69328dec', '0xf8444436', '0x42966c68'];
export const stakeMethodId = '0xf9609f08';
export const unstakeMethodId = '0x8ceab9aa';
export const wrapMethodIds = ['0xd0e30db0'];
export const unwrapMethodIds = ['0x2e1a7d4d'];
/** With this call, a relay sends what an account has signed. */
export const redeemMethodId = '0xcef6d209';

export const tokenTransferLogTopicHash = '0xddf252ad1be2c89b69c2b068fc378daa952ba7f163c4a11628f55a4df523b3ef';
/** The event of a staking pool's payout. Its data contains the ticket, then the amount. */
export const stakingClaimLogTopicHash = '0xd5f94470dfdb57b122f5d0afa49a592491c475e7f9a41bfb4b4c419a42ef0f4d';
export const nativeTokenDecimals = 18;

/** The wrapped coin of each chain. */
export const swapsWrappedTokensAddresses: Readonly<Record<Hex, Hex>> = Object.fromEntries(
  KNOWN_NETWORKS.flatMap(({ chainId, wrappedCoin }) => (wrappedCoin ? [[chainId, wrappedCoin]] : [])),
);
