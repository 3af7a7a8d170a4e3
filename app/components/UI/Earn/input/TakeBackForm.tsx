import { formatTokenQuantity, fromTokenMinimalUnit } from '@nembra/primitives';
import { TransactionType } from '@nembra/transaction-controller';
import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { useAsyncResult } from '~/hooks/useAsyncResult';
import { useLatestBalance } from '~/hooks/useLatestBalance';
import { useMask } from '~/hooks/useMask';
import { locale, strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { AppLogger } from '~/util/logger';
import { TraceName, trace } from '~/util/trace';
import type { EarnToken } from '../earnTokens/types';
import type { LendingWithdrawal } from '../lending/useLendingWithdrawal';
import {
  calculateAaveV3HealthFactorAfterWithdrawal,
  getAaveV3MaxRiskAwareWithdrawalAmount,
} from '../withdrawalRisk/aaveV3';
import { CHAIN_ID_TO_AAVE_V3_POOL_CONTRACT_ADDRESS } from '../withdrawalRisk/readPool';
import { AmountForm } from './AmountForm';
import { EARN_INPUT_VIEW_ACTIONS } from './actions';
import { SubtitledTitle } from './SubtitledTitle';
import { EarnInputSelectorsIDs } from './testIds';
import { useEarnAmountInput } from './useEarnAmountInput';
import { useInputEvents } from './useInputEvents';
import { useIsWithdrawing } from './useIsWithdrawing';

const { WITHDRAW } = EARN_INPUT_VIEW_ACTIONS;

/** Form for withdrawing lent tokens. `listed` is the receipt token. */
export function TakeBackForm({ token: listed }: { token: EarnToken }) {
  const { navigate } = useNavigation<NavigationReference>();
  const mask = useMask();
  const account = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address;
  const { address, chainId, decimals, experience, symbol } = listed;
  const latest = useLatestBalance({ address, chainId, decimals })?.atomicBalance;
  const balance = latest ?? BigInt(listed.balanceMinimalUnit);
  const token = { ...listed, balanceMinimalUnit: String(balance) };
  const { value: limit, pending: isLimitPending } = useAsyncResult(
    async () => (account ? getAaveV3MaxRiskAwareWithdrawalAmount(account, token) : undefined),
    [account, token.balanceMinimalUnit],
  );
  const most = limit === undefined ? balance : BigInt(limit);
  const input = useEarnAmountInput({ ...token, balance: most });
  const { reportReview, onQuickAmountPress, onCurrencySwitch } = useInputEvents(token, WITHDRAW, input);
  const isWithdrawing = useIsWithdrawing(chainId, TransactionType.lendingWithdraw);
  const [isReviewing, setIsReviewing] = useState(false);
  const isRunning = useRef(false);
  /** The full balance at the time the user chose all of it. Interest still accrues until the review. */
  const [everything, setEverything] = useState<bigint>();
  const amount = String(input.amountTokenMinimalUnit);

  const reviewLendingWithdrawal = async () => {
    if (isRunning.current) return;
    trace({ name: TraceName.EarnWithdrawReviewScreen });
    reportReview(input.amountToken);
    const { market } = experience;
    if (!account || !market?.underlying.address || !address || !chainId) return;
    isRunning.current = true;
    setIsReviewing(true);
    try {
      const params: LendingWithdrawal = {
        owner: account,
        token: input.amountTokenMinimalUnit === everything ? { ...token, balanceMinimalUnit: amount } : token,
        amountTokenMinimalUnit: amount,
        amountFiat: input.amountFiat,
        lendingProtocol: market.protocol,
        lendingContractAddress: CHAIN_ID_TO_AAVE_V3_POOL_CONTRACT_ADDRESS[chainId] ?? '',
        healthFactorSimulation: await calculateAaveV3HealthFactorAfterWithdrawal(account, amount, token),
      };
      navigate(RouteNames.EARN.ROOT, { screen: RouteNames.EARN.LENDING_WITHDRAWAL_CONFIRMATION, params });
    } catch (error) {
      AppLogger.error(error, 'The review of a lending withdrawal could not be opened');
    } finally {
      isRunning.current = false;
      setIsReviewing(false);
    }
  };

  const write = (units: bigint) => `${formatTokenQuantity(fromTokenMinimalUnit(units, decimals), locale)} ${symbol}`;
  return (
    <AmountForm
      testID={EarnInputSelectorsIDs.WITHDRAWAL_VIEW}
      title={<SubtitledTitle title={strings('earn_amount.withdraw')} token={token} />}
      token={token}
      action={WITHDRAW}
      input={input}
      balance={balance}
      error={input.amountTokenMinimalUnit > balance ? strings('earn_amount.too_much', { symbol }) : undefined}
      notices={[
        isWithdrawing && strings('earn_amount.withdrawing'),
        !isLimitPending && limit === undefined && strings('earn_amount.unreadable_pool'),
        most < balance && strings('earn_amount.safe_limit', { amount: mask(write(most)) }),
      ]}
      isSubmitting={isReviewing}
      // Before the pool has answered, withdrawing everything might exceed the safe limit.
      onQuickAmountPress={
        isLimitPending
          ? undefined
          : (value) => {
              onQuickAmountPress(value);
              setEverything(value === 1 && most === balance ? balance : undefined);
            }
      }
      onCurrencySwitch={onCurrencySwitch}
      onReview={reviewLendingWithdrawal}
    />
  );
}
