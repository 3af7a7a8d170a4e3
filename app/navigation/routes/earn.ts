import type { AreaRoutes } from './AreaRoutes';
import type { NestedTarget } from './index';

const names = {
  /** Lending: a stack. */
  EARN: {
    ROOT: 'EarnRoot',
    LENDING_DEPOSIT_CONFIRMATION: 'EarnLendingDepositConfirmation',
    LENDING_WITHDRAWAL_CONFIRMATION: 'EarnLendingWithdrawalConfirmation',
    /** No screen of that stack: it opens over the tabs. */
    KUSD_CONVERSION_EDUCATION: 'EarnKusdConversionEducation',
  },
  /** Screens of "StakeScreens", which also has the amounts of lending, and sheets of "StakeModals". */
  STAKING: {
    STAKE: 'StakingStake',
    UNSTAKE: 'StakingUnstake',
    CONFIRMATION: 'StakingConfirmation',
    EARNINGS_HISTORY: 'StakingEarningsHistory',
    MODALS: {
      GAS_IMPACT: 'StakingGasImpactModal',
      EARN_TOKEN_LIST: 'StakingEarnTokenListModal',
      LEARN_MORE: 'StakingLearnMoreModal',
      LENDING_LEARN_MORE: 'StakingLendingLearnMoreModal',
      TRX_LEARN_MORE: 'StakingTrxLearnMoreModal',
    },
  },
} as const;

const literals = ['StakeModals', 'StakeScreens'] as const;

/** A token that is earned with, or that stands for what is lent; `useEarnToken` has its figures as they are now. */
type EarnTokenReference = {
  /** Hex on EVM chains, else CAIP-2. */
  chainId: string;
  address: string;
  symbol: string;
  isStaked?: boolean;
};

type PaymentToken = { address: string; chainId: string };

type KusdConversionEducationParams = {
  /** What is turned into kUSD afterwards. */
  preferredPaymentToken?: PaymentToken;
  /** Where the user goes on instead. */
  returnRoute?: NestedTarget;
  isDeeplink?: boolean;
  /** What a link asks for. */
  deeplinkAction?: {
    action: 'navigate_home' | 'buy' | 'navigate_money_hub' | 'convert' | (string & {});
    chainId?: string;
    paymentToken?: PaymentToken;
  };
};

type Params = {
  [names.EARN.KUSD_CONVERSION_EDUCATION]: KusdConversionEducationParams;
  [names.STAKING.STAKE]: { token: EarnTokenReference };
  [names.STAKING.UNSTAKE]: { token: EarnTokenReference };
  [names.STAKING.CONFIRMATION]: { chainId: string; amountWei: string; action: 'STAKE' | 'UNSTAKE' };
  [names.STAKING.EARNINGS_HISTORY]: { token: EarnTokenReference };
  [names.STAKING.MODALS.GAS_IMPACT]: {
    chainId: string;
    amountWei: string;
    amountFiat: string;
    annualRewardsToken: string;
    annualRewardsFiat: string;
    annualRewardRate: string;
    estimatedGasFee: string;
    estimatedGasFeePercentage: string;
  };
  [names.STAKING.MODALS.EARN_TOKEN_LIST]: {
    tokenFilter: {
      includeNativeTokens: boolean;
      includeStakingTokens: boolean;
      includeLendingTokens: boolean;
      includeReceiptTokens: boolean;
    };
    /** Where a picked token leads. */
    onItemPressScreen?: 'DEPOSIT' | 'WITHDRAW';
  };
  [names.STAKING.MODALS.LEARN_MORE]: { chainId: string };
  [names.STAKING.MODALS.LENDING_LEARN_MORE]: { token: EarnTokenReference };
};

export const earnRouteNames: AreaRoutes<typeof names, Params, typeof literals> = { names, literals };
