import type { Hex } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { useLatestBalance } from '~/hooks/useLatestBalance';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { useAccountNativeBalance, useNativeCurrencySymbol } from '~/screens/Confirmations';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { AppLogger } from '~/util/logger';
import type { EarnToken } from '../earnTokens/types';
import { findFirstAction } from '../lending/steps';
import type { LendingDeposit } from '../lending/useLendingDeposit';
import { useNetworkFee } from '../useNetworkFee';
import { AmountForm } from './AmountForm';
import { EARN_INPUT_VIEW_ACTIONS } from './actions';
import { RewardsRows } from './RewardsRows';
import { EarnInputSelectorsIDs } from './testIds';
import { useEarnAmountInput } from './useEarnAmountInput';
import { useInputEvents } from './useInputEvents';

const { DEPOSIT } = EARN_INPUT_VIEW_ACTIONS;

export function LendForm({ token }: { token: EarnToken }) {
  const { navigate } = useNavigation<NavigationReference>();
  const owner = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address;
  const { address, chainId, decimals, symbol } = token;
  const balance = useLatestBalance({ address, chainId, decimals })?.atomicBalance;
  const input = useEarnAmountInput({ ...token, balance });
  const { reportReview, onQuickAmountPress, onCurrencySwitch } = useInputEvents(token, DEPOSIT, input);
  const [isReviewing, setIsReviewing] = useState(false);
  const [hasFailed, setHasFailed] = useState(false);
  const isRunning = useRef(false);
  const coins = useAccountNativeBalance(chainId as Hex, owner);
  const coin = useNativeCurrencySymbol(chainId).nativeCurrencySymbol;
  const feeWei = useNetworkFee(chainId);
  const lacksFee = coins.isKnown && feeWei !== undefined && BigInt(coins.balanceWeiInHex) < feeWei;

  const reviewLendingDeposit = async () => {
    if (!owner || isRunning.current) return;
    isRunning.current = true;
    setIsReviewing(true);
    setHasFailed(false);
    reportReview(input.amountToken);
    try {
      const first = await findFirstAction(owner, token, input.amountTokenMinimalUnit);
      const params: LendingDeposit = {
        ...first,
        owner,
        token,
        amountTokenMinimalUnit: String(input.amountTokenMinimalUnit),
        amountFiat: input.amountFiat,
      };
      navigate(RouteNames.EARN.ROOT, { screen: RouteNames.EARN.LENDING_DEPOSIT_CONFIRMATION, params });
    } catch (error) {
      AppLogger.error(error, 'The allowance for a lending deposit could not be read');
      setHasFailed(true);
    } finally {
      isRunning.current = false;
      setIsReviewing(false);
    }
  };

  return (
    <AmountForm
      testID={EarnInputSelectorsIDs.DEPOSIT_VIEW}
      title={strings('earn_amount.lend')}
      token={token}
      action={DEPOSIT}
      input={input}
      balance={balance}
      error={
        balance !== undefined && input.amountTokenMinimalUnit > balance
          ? strings('earn_amount.too_much', { symbol })
          : undefined
      }
      fault={hasFailed && strings('earn_amount.failed')}
      notices={[lacksFee && strings('earn_amount.little_for_fee', { symbol: coin })]}
      isSubmitting={isReviewing}
      onQuickAmountPress={onQuickAmountPress}
      onCurrencySwitch={onCurrencySwitch}
      onReview={reviewLendingDeposit}
    >
      <RewardsRows token={token} amount={input.amountToken} />
    </AmountForm>
  );
}
