import { useQuery } from '@tanstack/react-query';
import { BigNumber } from 'bignumber.js';
import { KUSD_DECIMALS } from '~/constants/kusd';
import { MoneyAccountBalanceServiceQueryKeys } from '~/util/money';

/** What one share of the money account's vault is worth, in dollars. Nothing until it has been read. */
export function useMoneyShareWorth({ isNeeded }: { isNeeded: boolean }): BigNumber | undefined {
  const { data } = useQuery<{ rate?: string }>({
    queryKey: [MoneyAccountBalanceServiceQueryKeys.GET_EXCHANGE_RATE],
    enabled: isNeeded,
  });
  const worth = new BigNumber(data?.rate ?? Number.NaN).shiftedBy(-KUSD_DECIMALS);
  // What another screen has read is there too.
  return isNeeded && worth.isFinite() ? worth : undefined;
}
