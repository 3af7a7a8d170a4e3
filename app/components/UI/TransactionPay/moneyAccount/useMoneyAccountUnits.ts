import { useQuery } from '@tanstack/react-query';
import { BigNumber } from 'bignumber.js';
import { useSelector } from 'react-redux';
import { selectPrimaryMoneyAccount } from '~/selectors/moneyAccountController';
import { MoneyAccountBalanceServiceQueryKeys } from '~/util/money';

/** The total balance of the money account, in the smallest unit of kUSD. Undefined until it has been read. */
export function useMoneyAccountUnits({ isNeeded = true } = {}): bigint | undefined {
  const address = useSelector(selectPrimaryMoneyAccount)?.address;
  const { data } = useQuery<{ totalBalance?: string }>({
    queryKey: [MoneyAccountBalanceServiceQueryKeys.FETCH_BALANCE_WITH_FALLBACK, address],
    enabled: isNeeded && address !== undefined,
  });
  const units = new BigNumber(data?.totalBalance ?? Number.NaN);
  return units.isFinite() ? BigInt(units.toFixed(0, BigNumber.ROUND_DOWN)) : undefined;
}
