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
  /** Set for a network that the wallet does not have yet. */
  missing?: PopularNetwork;
};

/** Networks on which a token can be added by its address: first the wallet's own, then known ones that can be added. */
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

/** Includes the non-EVM chains of the selected account, so that tokens hidden there can be found again. */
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
