/*
 * Joins the eligible assets, the vault's rate and the currency into one memoised object, which is
 * rebuilt only when one of them changes. Amounts stay plain numbers until `write` formats them.
 */
import { BigNumber } from 'bignumber.js';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { moneyFormatFiat } from '~/util/money';
import { selectMoneyDepositEligibleAssets } from '../deposit/eligibleAssets';
import { useVaultApy } from '../queries/useVaultApy';
import { calculateProjectedEarnings, PROJECTION_YEARS } from './calculateProjectedEarnings';

/** What the user's tokens could earn in the money account, in the user's currency. */
export function useProjection() {
  const assets = useSelector(selectMoneyDepositEligibleAssets);
  const currency = useSelector(selectCurrentCurrency);
  const { apy, apyText, isLoading } = useVaultApy();
  return useMemo(() => {
    // Undefined, not 0, while the rate is unknown, so callers can tell that apart from earning
    // nothing. A balance of 200 at 0.05 gives about 10.
    const project = (balance: number) =>
      apy === undefined ? undefined : calculateProjectedEarnings(balance, apy, PROJECTION_YEARS);
    // An asset without a fiat value adds 0, which keeps the sum a number.
    const total = assets.reduce((sum, { fiat }) => sum + (fiat?.balance ?? 0), 0);
    return {
      assets,
      apyText,
      isLoading,
      total,
      project,
      projected: project(total),
      write: (amount: number) => moneyFormatFiat(new BigNumber(amount), currency),
    };
  }, [assets, apy, apyText, isLoading, currency]);
}
