import { useQuery } from '@tanstack/react-query';
import { BigNumber } from 'bignumber.js';
import { useSelector } from 'react-redux';
import { limitToSpendable } from '~/core/MoneyAccount';
import { selectPrimaryMoneyAccount } from '~/selectors/moneyAccountController';
import { selectTransactions } from '~/selectors/transactionController';
import { MoneyAccountBalanceServiceQueryKeys } from '~/util/money';

/** What the money account can spend, in the smallest unit of kUSD. Undefined until its balance has been read. */
export function useMoneyAccountUnits({ isNeeded = true } = {}): bigint | undefined {
  const address = useSelector(selectPrimaryMoneyAccount)?.address;
  const { data, dataUpdatedAt: readAt } = useQuery<{ totalBalance?: string }>({
    queryKey: [MoneyAccountBalanceServiceQueryKeys.FETCH_BALANCE_WITH_FALLBACK, address],
    enabled: isNeeded && address !== undefined,
  });
  // A new payment changes what can be spent.
  useSelector(selectTransactions);
  const total = new BigNumber(data?.totalBalance ?? Number.NaN);
  if (!total.isFinite()) return undefined;
  return limitToSpendable({ units: BigInt(total.toFixed(0, BigNumber.ROUND_DOWN)), readAt });
}
