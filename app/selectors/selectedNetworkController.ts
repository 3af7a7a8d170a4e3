import type { Hex } from '@nembra/primitives';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { getNetworkByType, getNetworkImageSource } from '~/util/networks';
import {
  findEndpoint,
  selectEvmChainId,
  selectEvmNetworkConfigurationsByChainId,
  selectNetworkClientId,
  selectNetworkImageSource,
  selectNetworkName,
  selectRpcUrl,
} from './networkController';

/** Another network than the site's, as for a request that names one. */
export type DomainNetworkOverrides = { networkClientId?: string; chainId?: Hex };

type DomainSelectorArguments = [state: RootState, hostname?: string, overrides?: DomainNetworkOverrides];

const selectHostname = (...[, hostname]: DomainSelectorArguments) => hostname;
const selectOverrideClientId = (...[, , overrides]: DomainSelectorArguments) => overrides?.networkClientId;
const selectOverrideChainId = (...[, , overrides]: DomainSelectorArguments) => overrides?.chainId;

/** The client of the network that a site is on. No site has a network of its own yet: all are on the global one. */
export const makeSelectDomainNetworkClientId = () => (state: RootState, _hostname?: string) =>
  selectNetworkClientId(state);

// Each screen has a selector of its own, and with it a memory of its own.
export const makeSelectNetworkName = () =>
  createSelector(
    [
      selectEvmNetworkConfigurationsByChainId,
      selectNetworkName,
      makeSelectDomainNetworkClientId(),
      selectEvmChainId,
      selectHostname,
      selectOverrideChainId,
    ],
    (configurations, globalName, networkClientId, evmChainId, hostname, overrideChainId) => {
      if (!hostname) return globalName;
      const configuration = configurations[overrideChainId ?? evmChainId];
      const endpoint = findEndpoint(configuration, networkClientId);
      return endpoint?.name ?? getNetworkByType(networkClientId)?.name ?? configuration?.name;
    },
  );

export const makeSelectNetworkImageSource = () =>
  createSelector(
    [
      selectEvmNetworkConfigurationsByChainId,
      selectNetworkImageSource,
      makeSelectDomainNetworkClientId(),
      selectEvmChainId,
      selectHostname,
      selectOverrideClientId,
      selectOverrideChainId,
    ],
    (configurations, globalImage, domainClientId, evmChainId, hostname, overrideClientId, overrideChainId) => {
      if (!hostname) return globalImage;
      const configuration = configurations[overrideChainId ?? evmChainId];
      if (configuration) return getNetworkImageSource({ chainId: configuration.chainId });
      const network = getNetworkByType(overrideClientId ?? domainClientId);
      return network?.chainId && getNetworkImageSource({ networkType: network.networkType, chainId: network.chainId });
    },
  );

export const makeSelectRpcUrl = () =>
  createSelector(
    [
      selectEvmNetworkConfigurationsByChainId,
      selectRpcUrl,
      makeSelectDomainNetworkClientId(),
      selectEvmChainId,
      selectHostname,
      selectOverrideClientId,
    ],
    (configurations, globalUrl, domainClientId, evmChainId, hostname, overrideClientId) =>
      hostname ? findEndpoint(configurations[evmChainId], overrideClientId ?? domainClientId)?.url : globalUrl,
  );
