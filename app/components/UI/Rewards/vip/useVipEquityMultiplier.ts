import { useCallback } from 'react';
import { EngineHolder } from '~/core/Engine/holder';
import { useTokensWithBalance } from '~/hooks/useTokensWithBalance';
import { isKusdToken } from '~/util/assets';
import { useRewardsResource } from '../hooks/useRewardsResource';
import { VIP_KUSD_HOLDINGS_CHAIN_IDS } from './constants';

/** By what the member's points are multiplied for the kUSD that the selected account holds. */
export function useVipEquityMultiplier() {
  const tokens = useTokensWithBalance({ chainIds: VIP_KUSD_HOLDINGS_CHAIN_IDS });
  const held = tokens.reduce((sum, { address, balance }) => sum + (isKusdToken(address) ? Number(balance) : 0), 0);
  const equityUsd = held.toFixed(2);
  const load = useCallback(
    (subscriptionId: string) =>
      EngineHolder.controllerMessenger.call('RewardsController:getVipEquityMultiplier', subscriptionId, equityUsd),
    [equityUsd],
  );
  return { ...useRewardsResource(load), equityUsd: held };
}
