import { fromTokenMinimalUnit, type Hex, toHex, ZERO_ADDRESS } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useMemo, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { encodeFunctionData } from 'viem';
import { KestlyticsEvents } from '~/core/Analytics';
import { useLatestBalance } from '~/hooks/useLatestBalance';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { ConfirmationLoader, requestConfirmation } from '~/screens/Confirmations';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { useAnalytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { TraceName, trace } from '~/util/trace';
import { EVENT_LOCATIONS, EVENT_PROVIDERS } from '../constants';
import type { EarnToken } from '../earnTokens/types';
import { createPooledStaking } from '../staking/pooledStaking';
import { getVault } from '../staking/readVault';
import { vaultAbi } from '../staking/vaultCalls';
import { useNetworkFee } from '../useNetworkFee';
import { AmountForm } from './AmountForm';
import { EARN_INPUT_VIEW_ACTIONS } from './actions';
import { describeGasImpact } from './gasImpact';
import { RewardsRows } from './RewardsRows';
import { EarnInputSelectorsIDs } from './testIds';
import { useEarnAmountInput } from './useEarnAmountInput';
import { useInputEvents } from './useInputEvents';

const { DEPOSIT } = EARN_INPUT_VIEW_ACTIONS;

/** Form for staking ether in the pool. */
export function StakeForm({ token }: { token: EarnToken }) {
  const { navigate } = useNavigation<NavigationReference>();
  const { trackEvent, createEventBuilder } = useAnalytics();
  const owner = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address as Hex | undefined;
  const { address, chainId, decimals, experience, isETH, symbol } = token;
  const held = useLatestBalance({ address, chainId, decimals })?.atomicBalance;
  const feeWei = useNetworkFee(chainId, useDepositCall(chainId as Hex, owner));
  const balance = held === undefined || feeWei === undefined ? undefined : leaveFee(held, feeWei);
  const input = useEarnAmountInput({ ...token, balance });
  const { onQuickAmountPress, onCurrencySwitch } = useInputEvents(token, DEPOSIT, input);
  const [isReviewing, setIsReviewing] = useState(false);
  const [hasFailed, setHasFailed] = useState(false);
  const isRunning = useRef(false);
  const { amountFiat, amountToken, amountTokenMinimalUnit: units } = input;
  const amountWei = String(units);

  const reviewPooledStakingDeposit = async () => {
    if (!owner || isRunning.current) return;
    const amounts = {
      selected_provider: EVENT_PROVIDERS.TORVANE,
      tokens_to_stake_native_value: amountToken,
      tokens_to_stake_usd_value: amountFiat,
      experience: experience.type,
    };
    const impact = feeWei === undefined ? undefined : describeGasImpact({ token, amountWei: units, feeWei });
    if (impact?.isHigh && isETH) {
      const { estimatedGasFee, estimatedGasFeePercentage } = impact.params;
      trackEvent(
        createEventBuilder(KestlyticsEvents.STAKE_GAS_COST_IMPACT_WARNING_TRIGGERED)
          .addProperties({
            ...amounts,
            location: EVENT_LOCATIONS.EARN_INPUT_VIEW,
            estimated_gas_fee: estimatedGasFee,
            estimated_gas_percentage_of_deposit: estimatedGasFeePercentage,
          })
          .build(),
      );
      const params = { ...impact.params, amountWei, amountFiat, chainId };
      navigate('StakeModals', { screen: RouteNames.STAKING.MODALS.GAS_IMPACT, params });
      return;
    }
    isRunning.current = true;
    setIsReviewing(true);
    setHasFailed(false);
    trace({ name: TraceName.EarnDepositConfirmationScreen, data: { experience: experience.type } });
    try {
      const { createPooledStakingDeposit } = createPooledStaking(chainId as Hex);
      await requestConfirmation(() => createPooledStakingDeposit(amountWei, owner), {
        loader: ConfirmationLoader.Call,
      });
      trackEvent(
        createEventBuilder(KestlyticsEvents.REVIEW_STAKE_BUTTON_CLICKED)
          .addProperties({ ...amounts, is_redesigned: true })
          .build(),
      );
    } catch (error) {
      AppLogger.error(error, 'The staking deposit could not be created');
      setHasFailed(true);
    } finally {
      isRunning.current = false;
      setIsReviewing(false);
    }
  };

  return (
    <AmountForm
      testID={EarnInputSelectorsIDs.DEPOSIT_VIEW}
      title={strings('earn_amount.stake')}
      token={token}
      action={DEPOSIT}
      input={input}
      balance={balance}
      held={held}
      error={findFault({ units, held, balance, symbol })}
      fault={hasFailed && strings('earn_amount.failed')}
      isSubmitting={isReviewing}
      onQuickAmountPress={onQuickAmountPress}
      onCurrencySwitch={onCurrencySwitch}
      onReview={reviewPooledStakingDeposit}
    >
      <RewardsRows token={token} amount={fromTokenMinimalUnit(units, decimals)} />
    </AmountForm>
  );
}

/** A deposit of a tiny amount, to estimate gas: every deposit costs about the same. */
function useDepositCall(chainId: Hex, owner: Hex | undefined) {
  return useMemo(() => {
    if (!owner) return undefined;
    const data = encodeFunctionData({ abi: vaultAbi, functionName: 'deposit', args: [owner, ZERO_ADDRESS] });
    return { from: owner, to: getVault(chainId), data, value: toHex(SAMPLE_WEI) };
  }, [chainId, owner]);
}

const SAMPLE_WEI = 10n ** 12n;

/** Keeps twice the estimated fee: fees may rise before the transaction is sent. */
function leaveFee(held: bigint, feeWei: bigint): bigint {
  const kept = feeWei * 2n;
  return held > kept ? held - kept : 0n;
}

type Fault = { units: bigint; held?: bigint; balance?: bigint; symbol: string };

function findFault({ units, held, balance, symbol }: Fault): string | undefined {
  if (held !== undefined && units > held) return strings('earn_amount.too_much', { symbol });
  const lacksFee = balance !== undefined && (units > balance || balance === 0n);
  return lacksFee ? strings('earn_amount.needs_fee') : undefined;
}
