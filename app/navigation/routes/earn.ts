import type { AreaRoutes } from './AreaRoutes';

const names = {
  EARN: {
    ROOT: 'EarnRoot',
    LENDING_WITHDRAWAL_CONFIRMATION: 'EarnLendingWithdrawalConfirmation',
  },
  STAKING: {
    STAKE: 'StakingStake',
    MODALS: {
      GAS_IMPACT: 'StakingGasImpactModal',
      EARN_TOKEN_LIST: 'StakingEarnTokenListModal',
    },
  },
} as const;

const literals = ['StakeModals', 'StakeScreens'] as const;

export const earnRouteNames: AreaRoutes<typeof names, unknown, typeof literals> = { names, literals };
