import { type AreaSettings, world } from '../environment';

export const earnSettings = {
  /** Knows the pools for staking, the markets for lending, and what accounts have in them. */
  stakingUrl: [process.env.EXPO_PUBLIC_STAKING_URL, `${world}/staking`],
  /** The pool of each chain, as JSON: by hex chain id. */
  stakingVaults: [
    process.env.EXPO_PUBLIC_STAKING_VAULTS,
    '{"0x1":"0x57a4e57a4e57a4e57a4e57a4e57a4e57a4e50001","0x88bb0":"0x57a4e57a4e57a4e57a4e57a4e57a4e57a4e50001"}',
  ],
  /** Where tokens are lent, as JSON: a list of pools with their decimal chain id, protocol and tokens. */
  lendingPools: [process.env.EXPO_PUBLIC_LENDING_POOLS, '[]'],
} satisfies AreaSettings;
