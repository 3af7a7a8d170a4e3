/*
 * Resolves which network a site uses and derives its name, image and RPC URL. The client id comes
 * first, from the site's own entry or the global selection; the chain id is then found by
 * searching the configurations for that client. The name, image and URL selectors combine both
 * with optional overrides, and return the global value when no hostname is given.
 */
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

/** Overrides the site's network, for requests that name their own. */
type DomainNetworkOverrides = { networkClientId?: string; chainId?: Hex };

/**
 * The argument list shared by the input selectors below. Reselect passes all arguments to every
 * input selector, so each one picks its own by position.
 */
type DomainSelectorArguments = [state: RootState, hostname?: string, overrides?: DomainNetworkOverrides];

const selectHostname = (...[, hostname]: DomainSelectorArguments) => hostname;
const selectOverrideClientId = (...[, , overrides]: DomainSelectorArguments) => overrides?.networkClientId;
const selectOverrideChainId = (...[, , overrides]: DomainSelectorArguments) => overrides?.chainId;

/** The network client of a site: its own one, or the globally selected one. */
export const makeSelectDomainNetworkClientId = () => (state: RootState, origin?: string) =>
  (origin && state.engine.backgroundState.SelectedNetworkController?.domains[origin]) || selectNetworkClientId(state);

/**
 * Finds the chain whose configuration contains the site's client. If no configuration has it, the
 * globally selected EVM chain is the answer, so the result is never undefined.
 */
export const makeSelectDomainChainId = () =>
  createSelector(
    [selectEvmNetworkConfigurationsByChainId, makeSelectDomainNetworkClientId(), selectEvmChainId],
    (configurations, networkClientId, evmChainId): Hex =>
      Object.values(configurations).find((configuration) => findEndpoint(configuration, networkClientId))?.chainId ??
      evmChainId,
  );

// Each screen creates its own selector, and so has its own memoised result.
export const makeSelectNetworkName = () =>
  createSelector(
    [
      selectEvmNetworkConfigurationsByChainId,
      selectNetworkName,
      makeSelectDomainNetworkClientId(),
      makeSelectDomainChainId(),
      selectHostname,
      selectOverrideChainId,
    ],
    (configurations, globalName, networkClientId, domainChainId, hostname, overrideChainId) => {
      if (!hostname) return globalName;
      // An override wins over the site's chain: with override 0x89 and a site on 0x1, the
      // configuration of 0x89 is read.
      const configuration = configurations[overrideChainId ?? domainChainId];
      const endpoint = findEndpoint(configuration, networkClientId);
      // From specific to general: the endpoint's own name, then that of a built-in network, then
      // that of the configuration.
      return endpoint?.name ?? getNetworkByType(networkClientId)?.name ?? configuration?.name;
    },
  );

export const makeSelectNetworkImageSource = () =>
  createSelector(
    [
      selectEvmNetworkConfigurationsByChainId,
      selectNetworkImageSource,
      makeSelectDomainNetworkClientId(),
      makeSelectDomainChainId(),
      selectHostname,
      selectOverrideClientId,
      selectOverrideChainId,
    ],
    (configurations, globalImage, domainClientId, domainChainId, hostname, overrideClientId, overrideChainId) => {
      if (!hostname) return globalImage;
      const configuration = configurations[overrideChainId ?? domainChainId];
      // A configured chain needs only its id. The lookup by type below serves clients without a
      // configuration, and yields undefined if the type is unknown too.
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
      makeSelectDomainChainId(),
      selectHostname,
      selectOverrideClientId,
    ],
    (configurations, globalUrl, domainClientId, domainChainId, hostname, overrideClientId) =>
      hostname ? findEndpoint(configurations[domainChainId], overrideClientId ?? domainClientId)?.url : globalUrl,
  );
