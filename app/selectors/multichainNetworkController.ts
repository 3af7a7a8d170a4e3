import {
  getDefaultMultichainNetworkControllerState,
  type MultichainNetworkConfiguration,
} from '@nembra/multichain-network-controller';
import type { CaipChainId } from '@nembra/primitives';
import type { ImageSourcePropType } from 'react-native';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { getNonEvmNetworkImageSourceByChainId } from '~/util/networks';

export type NonEvmNetwork = MultichainNetworkConfiguration & { imageSource?: ImageSourcePropType };

const initialState = getDefaultMultichainNetworkControllerState();

export const selectMultichainNetworkControllerState = (state: RootState) =>
  state.engine.backgroundState.MultichainNetworkController ?? initialState;

export const selectIsEvmNetworkSelected = (state: RootState) =>
  selectMultichainNetworkControllerState(state).isEvmSelected;

/** The last selected non-EVM network. It is active only while no EVM network is selected. */
export const selectSelectedNonEvmNetworkChainId = (state: RootState) =>
  selectMultichainNetworkControllerState(state).selectedMultichainNetworkChainId;

export const selectNonEvmNetworkConfigurationsByChainId = createSelector(
  [(state: RootState) => selectMultichainNetworkControllerState(state).multichainNetworkConfigurationsByChainId],
  (configurations) => {
    const networks = Object.values(configurations).map(
      (network): NonEvmNetwork => ({
        ...network,
        imageSource: getNonEvmNetworkImageSourceByChainId(network.chainId),
      }),
    );
    return Object.fromEntries(networks.map((network) => [network.chainId, network])) as Record<
      CaipChainId,
      NonEvmNetwork
    >;
  },
);
