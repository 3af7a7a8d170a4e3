import type { AreaRoutes } from './AreaRoutes';
import type { NestedTarget } from './index';

const names = {
  /** The stack of lending screens. */
  EARN: {
    ROOT: 'EarnRoot',
    LENDING_DEPOSIT_CONFIRMATION: 'EarnLendingDepositConfirmation',
    LENDING_WITHDRAWAL_CONFIRMATION: 'EarnLendingWithdrawalConfirmation',
    /** Not a screen of this stack: it opens above the tabs. */
    KUSD_CONVERSION_EDUCATION: 'EarnKusdConversionEducation',
  },
  /** The screens of "StakeScreens", which also has the amount screens of lending, and the sheets of "StakeModals". */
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

/**
 * A token that can earn interest, or the receipt token of a loan. Read its current balance and rates with
 * `useEarnToken`.
 */
type EarnTokenReference = {
  /** A hex id for EVM chains, else a CAIP-2 id. */
  chainId: string;
  address: string;
  symbol: string;
  isStaked?: boolean;
};

type PaymentToken = { address: string; chainId: string };

type KusdConversionEducationParams = {
  /** The token to convert to kUSD after the introduction. */
  preferredPaymentToken?: PaymentToken;
  /** The screen to open instead of the conversion. */
  returnRoute?: NestedTarget;
  isDeeplink?: boolean;
  /** The action that a deep link requests. */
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
    /** The screen that a selected token opens. */
    onItemPressScreen?: 'DEPOSIT' | 'WITHDRAW';
  };
  [names.STAKING.MODALS.LEARN_MORE]: { chainId: string };
  [names.STAKING.MODALS.LENDING_LEARN_MORE]: { token: EarnTokenReference };
};

export const earnRouteNames: AreaRoutes<typeof names, Params, typeof literals> = { names, literals };
