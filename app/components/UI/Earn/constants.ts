import { CHAIN_IDS } from '@nembra/primitives';

/** The smallest balance, in the user's currency, for which earning is offered. */
export const MINIMUM_BALANCE_FOR_EARN_CTA = 0.01;

/** Symbols of tokens whose allowance must be reset to zero before it can change, by hex chain id. */
export const TOKENS_REQUIRING_ALLOWANCE_RESET: Readonly<Record<string, readonly string[]>> = {
  [CHAIN_IDS.MAINNET]: ['USDT'],
};

// These values are sent to analytics: never change them.
export const EVENT_PROVIDERS = { TORVANE: 'torvane' } as const;
export const EVENT_LOCATIONS = {
  HOME_SCREEN: 'HomeScreen',
  GAS_IMPACT_MODAL: 'GasImpactModal',
  LEARN_MORE_MODAL: 'LearnMoreModal',
  STAKING_BALANCE: 'StakingBalance',
  TOKEN_DETAILS: 'TokenDetails',
  STAKE_INPUT_VIEW: 'StakeInputView',
  STAKE_CONFIRMATION_VIEW: 'StakeConfirmationView',
  STAKING_EARNINGS: 'StakingEarnings',
  UNSTAKE_INPUT_VIEW: 'UnstakeInputView',
  UNSTAKE_CONFIRMATION_VIEW: 'UnstakeConfirmationView',
  WALLET_ACTIONS_BOTTOM_SHEET: 'WalletActionsBottomSheet',
  UNIT_TEST: 'UnitTest',
  ACTIVITY_DETAILS: 'ActivityDetails',
  TOKEN_DETAILS_SCREEN: 'TokenDetailsScreen',
  LENDING_EARNINGS: 'LendingEarnings',
  EARN_INPUT_VIEW: 'EarnInputView',
  EARN_WITHDRAWAL_INPUT_VIEW: 'EarnWithdrawalInputView',
  EARN_LENDING_DEPOSIT_CONFIRMATION_VIEW: 'EarnLendingDepositConfirmationView',
  EARN_LENDING_WITHDRAW_CONFIRMATION_VIEW: 'EarnLendingWithdrawConfirmationView',
} as const;
