import { type Hubs, OWN } from '~/util/tables';

export const ACTIVITY_TABLES: Hubs['activity'] = {
  sources: {
    wallet: OWN,
    accountsService: OWN,
    moxels: OWN,
  },
  rows: {
    default: OWN,
  },
  details: {
    send: OWN,
    receive: OWN,
    approveSpendingCap: OWN,
    increaseSpendingCap: OWN,
    revokeSpendingCap: OWN,
    nftMint: OWN,
    nftBuy: OWN,
    nftSell: OWN,
    stake: OWN,
    unstake: OWN,
    stakingClaim: OWN,
    swap: OWN,
    bridge: OWN,
    wrap: OWN,
    unwrap: OWN,
    convert: OWN,
    claimKusdBonus: OWN,
    lendingDeposit: OWN,
    lendingWithdrawal: OWN,
    contractDeployment: OWN,
    contractInteraction: OWN,
    default: OWN,
  },
};
