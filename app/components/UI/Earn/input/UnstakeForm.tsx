/*
 * Renders the form that takes an amount of ether out of the staking pool. One amount state serves
 * both the form and the analytics: the form receives `input` whole, while quick amounts and the
 * currency switch go through `useInputEvents`, which changes that same state and may report the
 * press. Review passes the amount in smallest units to `useStakeRequest`, whose flags come back as
 * the submitting state and the failure message.
 */
import type { Hex } from '@nembra/primitives';
import { TransactionType } from '@nembra/transaction-controller';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { useStakeRequest } from '../confirm/useStakeRequest';
import type { EarnToken } from '../earnTokens/types';
import { createPooledStaking } from '../staking/pooledStaking';
import { AmountForm } from './AmountForm';
import { EARN_INPUT_VIEW_ACTIONS } from './actions';
import { SubtitledTitle } from './SubtitledTitle';
import { EarnInputSelectorsIDs } from './testIds';
import { useEarnAmountInput } from './useEarnAmountInput';
import { useInputEvents } from './useInputEvents';
import { useIsWithdrawing } from './useIsWithdrawing';

const { WITHDRAW } = EARN_INPUT_VIEW_ACTIONS;

/** Form for unstaking ether from the pool. */
export function UnstakeForm({ token }: { token: EarnToken }) {
  const owner = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address;
  const { request, isRequesting, hasFailed } = useStakeRequest();
  const { chainId, symbol } = token;
  // BigInt throws on a fraction, so the token must carry its balance as a whole number of smallest
  // units.
  const balance = BigInt(token.balanceMinimalUnit);
  // Quick amounts are shares of this balance, but typed amounts are not capped by it, which is why
  // the form compares the two for its error.
  const input = useEarnAmountInput({ ...token, balance });
  const isWithdrawing = useIsWithdrawing(chainId, TransactionType.stakingUnstake);
  const { onQuickAmountPress, onCurrencySwitch } = useInputEvents(token, WITHDRAW, input);
  const review = () => {
    const { createPooledStakingUnstake } = createPooledStaking(chainId as Hex);
    // Sends the exact units, not the shown text, which is cut to five decimals. Without a selected
    // account the press does nothing.
    if (owner) void request(() => createPooledStakingUnstake(String(input.amountTokenMinimalUnit), owner));
  };
  return (
    <AmountForm
      testID={EarnInputSelectorsIDs.WITHDRAWAL_VIEW}
      title={<SubtitledTitle title={strings('earn_amount.unstake')} token={token} />}
      token={token}
      action={WITHDRAW}
      input={input}
      balance={balance}
      error={input.amountTokenMinimalUnit > balance ? strings('earn_amount.too_much', { symbol }) : undefined}
      fault={hasFailed && strings('earn_amount.failed')}
      notices={[isWithdrawing && strings('earn_amount.withdrawing'), strings('earn_amount.unstaking_time')]}
      isSubmitting={isRequesting}
      onQuickAmountPress={onQuickAmountPress}
      onCurrencySwitch={onCurrencySwitch}
      onReview={review}
    />
  );
}
