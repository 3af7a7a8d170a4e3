import { useQuery } from '@tanstack/react-query';
import { BigNumber } from 'bignumber.js';
import { KUSD_DECIMALS } from '~/constants/kusd';
import { MoneyAccountBalanceServiceQueryKeys } from '~/util/money';

/** The value of one share of the money account's vault, in US dollars. Undefined until it is loaded. */
export function useMoneyShareWorth({ isNeeded }: { isNeeded: boolean }): BigNumber | undefined {
  const { data } = useQuery<{ rate?: string }>({
    queryKey: [MoneyAccountBalanceServiceQueryKeys.GET_EXCHANGE_RATE],
    enabled: isNeeded,
  });
  const worth = new BigNumber(data?.rate ?? Number.NaN).shiftedBy(-KUSD_DECIMALS);
  // The query may hold a value that another screen has loaded, so check `isNeeded`.
  return isNeeded && worth.isFinite() ? worth : undefined;
}
