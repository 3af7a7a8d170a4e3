import { type AreaSettings, world } from '../environment';

export const earnSettings = {
  /** The service for staking pools, lending markets, and the accounts' positions in them. */
  stakingUrl: [process.env.EXPO_PUBLIC_STAKING_URL, `${world}/staking`],
  /** The staking pool of each chain, as JSON by hex chain id. */
  stakingVaults: [
    process.env.EXPO_PUBLIC_STAKING_VAULTS,
    '{"0x1":"0x57a4e57a4e57a4e57a4e57a4e57a4e57a4e50001","0x88bb0":"0x57a4e57a4e57a4e57a4e57a4e57a4e57a4e50001"}',
  ],
  /** The lending pools, as a JSON list with their decimal chain id, protocol and tokens. */
  lendingPools: [
    process.env.EXPO_PUBLIC_LENDING_POOLS,
    '[{"chainId":1,"protocol":"aave","pool":"0x178A3036f9A44946E5ecd94538Fd50266f4e1799","tokens":["0x9cfD2b89CB80a7421d33C562c89Ce9f8B3E87259","0xdAC17F958D2ee523a2206206994597C13D831ec7"]},{"chainId":8453,"protocol":"aave","pool":"0x178A3036f9A44946E5ecd94538Fd50266f4e1799","tokens":["0x833589fCD6eDb6E08f4c7C32D4f71b54bdA02913"]}]',
  ],
} satisfies AreaSettings;
