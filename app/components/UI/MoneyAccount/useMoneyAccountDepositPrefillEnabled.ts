import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { useCallback, useEffect } from 'react';
import { useSelector } from 'react-redux';
import { MONEY_ACCOUNT_DEPOSIT_PREFILL_AB_KEY, MONEY_ACCOUNT_DEPOSIT_PREFILL_VARIANTS } from '~/core/ABTests';
import { useABTest } from '~/hooks/useABTest';
import { selectPrefilledAmountConfig } from '~/selectors/featureFlagController/pay';
import type { RootState } from '~/store/types';
import {
  clearMoneyAccountDepositIntent,
  getMoneyAccountDepositIntent,
  isMoneyAccountDepositPrefillEnabled,
  type MoneyAccountDepositIntent,
} from '~/util/money';

const selectIsSwitchedOn = (state: RootState) =>
  selectPrefilledAmountConfig(state, TransactionType.moneyAccountDeposit).enabled === true;

/** Returns a function that says, for the reason of a deposit, whether its amount is filled in. */
export function useMoneyAccountDepositPrefillEnabled() {
  const remotePrefillEnabled = useSelector(selectIsSwitchedOn);
  const { variant } = useABTest(MONEY_ACCOUNT_DEPOSIT_PREFILL_AB_KEY, MONEY_ACCOUNT_DEPOSIT_PREFILL_VARIANTS, {
    trackExposure: false,
  });
  const abTestPrefillEnabled = variant.prefillEnabled;
  return useCallback(
    (intent?: MoneyAccountDepositIntent) =>
      isMoneyAccountDepositPrefillEnabled({ remotePrefillEnabled, abTestPrefillEnabled, intent, forceAddKusd: true }),
    [remotePrefillEnabled, abTestPrefillEnabled],
  );
}

/** Whether the amount starts with the payer's whole balance. */
export function useDepositBeginsWithAll({ id }: TransactionMeta): boolean {
  const isPrefilled = useMoneyAccountDepositPrefillEnabled();
  useEffect(() => () => clearMoneyAccountDepositIntent(id), [id]);
  return isPrefilled(getMoneyAccountDepositIntent(id));
}
