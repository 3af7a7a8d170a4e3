import type { Hex } from '@nembra/primitives';
import { createSelector } from 'reselect';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { selectShowTestNetworks } from '~/selectors/preferencesController';
import { isWalletAssetTestNetwork } from '~/util/assets';
import { PopularList, type PopularNetwork } from '~/util/networks';

export type ImportNetwork = {
  chainId: Hex;
  name: string;
  /** Only of a network that the wallet does not have yet. */
  missing?: PopularNetwork;
};

/** The networks that tokens can be added on: the wallet's own, then those that it knows how to add. */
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
