import { BtcScope, type Hex } from '@nembra/primitives';
import { createSelector } from 'reselect';
import { selectSelectedInternalAccountByScope } from '~/selectors/accountTreeController';
import { selectNonEvmNetworkConfigurationsByChainId } from '~/selectors/multichainNetworkController';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { selectShowTestNetworks } from '~/selectors/preferencesController';
import { isWalletAssetTestNetwork } from '~/util/assets';
import { PopularList, type PopularNetwork } from '~/util/networks';

export type ImportNetwork<ChainId extends string = Hex> = {
  chainId: ChainId;
  name: string;
  /** Only of a network that the wallet does not have yet. */
  missing?: PopularNetwork;
};

/** The networks that tokens can be added on by their address: the wallet's own, then those that it knows how to add. */
export const selectImportNetworks = createSelector(
  [selectEvmNetworkConfigurationsByChainId, selectShowTestNetworks],
  (configurations, showsTestNetworks): ImportNetwork[] => [
    ...Object.values(configurations)
      .filter(({ chainId }) => showsTestNetworks || !isWalletAssetTestNetwork(chainId))
      .map(({ chainId, name }) => ({ chainId, name })),
    ...PopularList.filter(({ chainId }) => !configurations[chainId]).map((missing) => ({
      chainId: missing.chainId,
      name: missing.nickname,
      missing,
    })),
  ],
);

/** Also the other chains on which the selected account can have tokens: what was hidden there is found again here. */
export const selectSearchNetworks = createSelector(
  [selectImportNetworks, selectNonEvmNetworkConfigurationsByChainId, selectSelectedInternalAccountByScope],
  (networks, others, findAccount): ImportNetwork<string>[] => [
    ...networks,
    ...Object.values(others)
      .filter(
        ({ chainId }) => chainId !== BtcScope.Mainnet && !isWalletAssetTestNetwork(chainId) && findAccount(chainId),
      )
      .map(({ chainId, name }) => ({ chainId, name })),
  ],
);
