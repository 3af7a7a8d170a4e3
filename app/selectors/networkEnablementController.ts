import type { NetworkEnablementControllerState } from '@nembra/network-enablement-controller';
import { type CaipChainId, type Hex, KnownCaipNamespace, toEvmCaipChainId } from '@nembra/primitives';
import type { RootState } from '~/store/types';
import { createDeepEqualSelector } from './createDeepEqualSelector';

type EnabledNetworkMap = NetworkEnablementControllerState['enabledNetworkMap'];

const NO_NETWORKS: EnabledNetworkMap = Object.freeze({});

export const selectNetworkEnablementControllerState = (state: RootState) =>
  state.engine.backgroundState.NetworkEnablementController;

export const selectEnabledNetworksByNamespace = createDeepEqualSelector(
  [selectNetworkEnablementControllerState],
  (state) => state?.enabledNetworkMap ?? NO_NETWORKS,
);

/** The hex chain ids of the enabled EVM networks. Some may not be configured. */
export const selectEVMEnabledNetworks = createDeepEqualSelector(
  [selectEnabledNetworksByNamespace],
  (enabledNetworks) => listEnabled(enabledNetworks[KnownCaipNamespace.Eip155]) as Hex[],
);

export const selectEvmEnabledCaipNetworks = createDeepEqualSelector([selectEVMEnabledNetworks], (chainIds) =>
  chainIds.map(toEvmCaipChainId),
);

export const selectNonEVMEnabledNetworks = createDeepEqualSelector(
  [selectEnabledNetworksByNamespace],
  (enabledNetworks) =>
    Object.entries(enabledNetworks)
      .filter(([namespace]) => namespace !== KnownCaipNamespace.Eip155)
      .flatMap(([, bucket]) => listEnabled(bucket) as CaipChainId[]),
);

function listEnabled(bucket: EnabledNetworkMap[string] = {}): string[] {
  return Object.entries(bucket).flatMap(([key, isEnabled]) => (isEnabled ? [key] : []));
}
