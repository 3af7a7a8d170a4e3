import { KeyringTransactionType } from '@nembra/keyring-records';
import { type CaipChainId, fromTokenMinimalUnit } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { unstakeTrx } from '~/core/Moxels';
import { strings } from '~/locales/i18n';
import { selectSelectedInternalAccountByScope } from '~/selectors/accountTreeController';
import type { EarnToken } from '../earnTokens/types';
import { AmountForm } from '../input/AmountForm';
import { EARN_INPUT_VIEW_ACTIONS } from '../input/actions';
import { SubtitledTitle } from '../input/SubtitledTitle';
import { EarnInputSelectorsIDs } from '../input/testIds';
import { useEarnAmountInput } from '../input/useEarnAmountInput';
import { useIsTrxPending } from '../input/useIsWithdrawing';
import { useTrxReview } from './useTrxReview';

/** Form for unstaking TRX. */
export function TrxUnstakeForm({ token }: { token: EarnToken }) {
  const { chainId, decimals, symbol } = token;
  const account = useSelector(selectSelectedInternalAccountByScope)(chainId as CaipChainId);
  const balance = BigInt(token.balanceMinimalUnit);
  const input = useEarnAmountInput({ ...token, balance });
  const { review, isReviewing, fault } = useTrxReview();
  const isUnstaking = useIsTrxPending(KeyringTransactionType.StakeWithdraw, {
    chainId: chainId as CaipChainId,
    accountId: account?.id,
  });
  const units = input.amountTokenMinimalUnit;
  const amount = fromTokenMinimalUnit(units, decimals);
  return (
    <AmountForm
      testID={EarnInputSelectorsIDs.WITHDRAWAL_VIEW}
      title={<SubtitledTitle title={strings('earn_amount.unstake')} token={token} />}
      token={token}
      action={EARN_INPUT_VIEW_ACTIONS.WITHDRAW}
      input={input}
      balance={balance}
      error={units > balance ? strings('earn_amount.too_much', { symbol }) : undefined}
      fault={fault}
      notices={[isUnstaking && strings('earn_amount.withdrawing'), strings('stake.tron.unstaking_time')]}
      isSubmitting={isReviewing}
      onQuickAmountPress={(value) => input.onQuickAmountPress({ value })}
      onCurrencySwitch={input.onCurrencySwitch}
      onReview={() => {
        if (account) void review(() => unstakeTrx({ accountId: account.id, amount }));
      }}
    />
  );
}
