import { RouteNames } from '~/navigation/routes';
import { createStack, type ScreenTable } from '~/util/navigation/createStack';
import { addDeviceVerificationCodeScreenOptions as asSheet } from '~/util/navigation/nativeStackOptions';
import { StakeConfirmationView } from './confirm/StakeConfirmationView';
import { EarningsHistoryView } from './earnings/EarningsHistoryView';
import { EarnInputView } from './input/EarnInputView';
import { EarnWithdrawalInputView } from './input/EarnWithdrawalInputView';
import { GasImpactModal } from './input/GasImpactModal';
import { LendingLearnMoreModal } from './learnMore/LendingLearnMoreModal';
import { PoolStakingLearnMoreModal } from './learnMore/PoolStakingLearnMoreModal';
import { TrxLearnMoreModal } from './learnMore/TrxLearnMoreModal';
import { EarnLendingDepositConfirmationView } from './lending/EarnLendingDepositConfirmationView';
import { EarnLendingWithdrawConfirmationView } from './lending/EarnLendingWithdrawConfirmationView';
import { EarnTokenListWrapper } from './list/EarnTokenList';

const { EARN, STAKING } = RouteNames;

/** The amount screens of staking and lending, and the screens that follow. */
const StakeScreens = createStack({
  [STAKING.STAKE]: { getComponent: () => EarnInputView },
  [STAKING.UNSTAKE]: { getComponent: () => EarnWithdrawalInputView },
  [STAKING.CONFIRMATION]: { getComponent: () => StakeConfirmationView },
  [STAKING.EARNINGS_HISTORY]: { getComponent: () => EarningsHistoryView },
});

const LendingScreens = createStack({
  [EARN.LENDING_DEPOSIT_CONFIRMATION]: { getComponent: () => EarnLendingDepositConfirmationView },
  [EARN.LENDING_WITHDRAWAL_CONFIRMATION]: { getComponent: () => EarnLendingWithdrawConfirmationView },
});

const StakeModals = createStack(
  {
    [STAKING.MODALS.GAS_IMPACT]: { getComponent: () => GasImpactModal },
    [STAKING.MODALS.EARN_TOKEN_LIST]: { getComponent: () => EarnTokenListWrapper },
    [STAKING.MODALS.LEARN_MORE]: { getComponent: () => PoolStakingLearnMoreModal },
    [STAKING.MODALS.LENDING_LEARN_MORE]: { getComponent: () => LendingLearnMoreModal },
    [STAKING.MODALS.TRX_LEARN_MORE]: { getComponent: () => TrxLearnMoreModal },
  },
  asSheet,
);

export const EARN_SCREENS: ScreenTable = {
  StakeScreens: { getComponent: () => StakeScreens },
  [EARN.ROOT]: { getComponent: () => LendingScreens },
  StakeModals: { getComponent: () => StakeModals, options: asSheet },
};
