import { useQuery } from '@tanstack/react-query';
import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { KUSD_DECIMALS } from '~/constants/kusd';
import { EngineHolder } from '~/core/Engine/holder';
import { useTokensWithBalance } from '~/hooks/useTokensWithBalance';
import { selectPrimaryMoneyAccount } from '~/selectors/moneyAccountController';
import { isKusdToken } from '~/util/assets';
import { MoneyAccountBalanceServiceQueryKeys } from '~/util/money';
import { useRewardsResource } from '../hooks/useRewardsResource';
import { VIP_KUSD_HOLDINGS_CHAIN_IDS } from './constants';

/**
 * Returns the multiplier of the member's points, which depends on the kUSD in the selected account and in the money
 * account.
 */
export function useVipEquityMultiplier() {
  const tokens = useTokensWithBalance({ chainIds: VIP_KUSD_HOLDINGS_CHAIN_IDS });
  const held = tokens.reduce((sum, { address, balance }) => sum + (isKusdToken(address) ? Number(balance) : 0), 0);
  // In whole dollars: the money account earns every second, and each new amount would make a request.
  const equityUsd = `${Math.floor(held + useMoneyAccountKusd())}`;
  const load = useCallback(
    (subscriptionId: string) =>
      EngineHolder.controllerMessenger.call('RewardsController:getVipEquityMultiplier', subscriptionId, equityUsd),
    [equityUsd],
  );
  return useRewardsResource(load);
}

function useMoneyAccountKusd(): number {
  const address = useSelector(selectPrimaryMoneyAccount)?.address;
  const { data } = useQuery<{ totalBalance?: string }>({
    queryKey: [MoneyAccountBalanceServiceQueryKeys.FETCH_BALANCE_WITH_FALLBACK, address],
    enabled: address !== undefined,
  });
  return Number(data?.totalBalance ?? 0) / 10 ** KUSD_DECIMALS;
}
