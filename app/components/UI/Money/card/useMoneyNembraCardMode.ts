import { useQuery } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import { MONEY_ACCOUNT_DELEGATION_CAIP_CHAIN_ID } from '~/constants/money';
import { EngineHolder } from '~/core/Engine/holder';
import { selectCardFeatureFlag, selectIsCardAuthenticated } from '~/selectors/cardController';
import { selectMoneyAccountVaultConfig, selectPrimaryMoneyAccount } from '~/selectors/moneyAccountController';
import type { MoneyNembraCardMode } from './deriveMoneyNembraCardMode';
import { selectMoneyNembraCardMode } from './selectMoneyCardState';

/**
 * What the card section of the money home shows. After a session with the card's issuer has ended, only the chain knows
 * that the card still pays from this account.
 */
export function useMoneyNembraCardMode(): MoneyNembraCardMode | undefined {
  const mode = useSelector(selectMoneyNembraCardMode);
  const isSignedIn = useSelector(selectIsCardAuthenticated);
  const owner = useSelector(selectPrimaryMoneyAccount)?.address;
  const vault = useSelector(selectMoneyAccountVaultConfig);
  const places = useSelector(selectCardFeatureFlag)?.chains?.[MONEY_ACCOUNT_DELEGATION_CAIP_CHAIN_ID];
  const { global, us } = places?.tuzoConnectAddresses ?? {};
  const { data: isAllowed, isLoading } = useQuery({
    queryKey: ['money', 'cardAllowance', owner, vault?.boringVault, global, us],
    queryFn: async () => {
      if (!owner || !vault) return false;
      const { AssetsContractController, NetworkController } = EngineHolder.context;
      const clientId = NetworkController.findNetworkClientIdByChainId(vault.chainId);
      const allowances = await Promise.all(
        [global, us].map((card) =>
          card ? AssetsContractController.getERC20Allowance(vault.boringVault, owner, card, clientId) : 0n,
        ),
      );
      return allowances.some((allowance) => allowance > 0n);
    },
    enabled: mode === 'link' && !isSignedIn,
  });
  if (mode !== 'link' || isSignedIn) return mode;
  if (isLoading) return 'loading';
  return isAllowed ? 'manage' : 'link';
}
