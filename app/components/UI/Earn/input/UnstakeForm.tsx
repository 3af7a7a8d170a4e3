import { TransactionType } from '@nembra/transaction-controller';
import { useNavigation } from '@react-navigation/native';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import type { EarnToken } from '../earnTokens/types';
import { AmountForm } from './AmountForm';
import { EARN_INPUT_VIEW_ACTIONS } from './actions';
import { SubtitledTitle } from './SubtitledTitle';
import { EarnInputSelectorsIDs } from './testIds';
import { useEarnAmountInput } from './useEarnAmountInput';
import { useInputEvents } from './useInputEvents';
import { useIsWithdrawing } from './useIsWithdrawing';

const { WITHDRAW } = EARN_INPUT_VIEW_ACTIONS;

/** For ether that leaves the staking pool. */
export function UnstakeForm({ token }: { token: EarnToken }) {
  const { navigate } = useNavigation<NavigationReference>();
  const { chainId, symbol } = token;
  const balance = BigInt(token.balanceMinimalUnit);
  const input = useEarnAmountInput({ ...token, balance });
  const isWithdrawing = useIsWithdrawing(chainId, TransactionType.stakingUnstake);
  const { reportQuickAmount, reportSwitch } = useInputEvents(token, WITHDRAW);
  const amountWei = String(input.amountTokenMinimalUnit);
  const review = () =>
    navigate('StakeScreens', {
      screen: RouteNames.STAKING.CONFIRMATION,
      params: { chainId, amountWei, action: 'UNSTAKE' },
    });
  return (
    <AmountForm
      testID={EarnInputSelectorsIDs.WITHDRAWAL_VIEW}
      title={<SubtitledTitle title={strings('earn_amount.unstake')} token={token} />}
      token={token}
      action={WITHDRAW}
      input={input}
      balance={balance}
      error={input.amountTokenMinimalUnit > balance ? strings('earn_amount.too_much', { symbol }) : undefined}
      notices={[isWithdrawing && strings('earn_amount.withdrawing'), strings('earn_amount.unstaking_time')]}
      isSubmitting={false}
      onQuickAmountPress={(value) => {
        input.onQuickAmountPress({ value });
        reportQuickAmount(value, input.isFiat);
      }}
      onCurrencySwitch={() => {
        input.onCurrencySwitch();
        reportSwitch(input.isFiat);
      }}
      onReview={review}
    />
  );
}
