/*
 * Triggers the request for providers through a query and reads the list, the selection and the
 * error from the controller's record in the store. In the one caller with side effects, an effect
 * passes the list to `chooseProvider`, which may write an automatic selection to the controller.
 * That selection then reaches all callers through the store.
 */
import { providerServesAsset, type RampsProvider } from '@nembra/ramps-controller';
import { useQuery } from '@tanstack/react-query';
import { useEffect, useMemo } from 'react';
import { useSelector, useStore } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { getOrders } from '~/selectors/fiatOrders';
import { selectProviders, selectRampsOrders, selectTokens, selectUserRegion } from '~/selectors/rampsController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import {
  completedOrdersFromFiatOrders,
  completedOrdersFromRampsOrders,
  determinePreferredProvider,
} from '../preferredProvider';
import { rampsProvidersOptions } from '../queries/rampsQueries';
import { toUserText } from './useRampsCatalogue';

const setSelectedProvider = (provider: RampsProvider | string | null, options?: { autoSelected?: boolean }) =>
  EngineHolder.context.RampsController.setSelectedProvider(provider, options);

/**
 * The providers in the user's region. Exactly one caller in the app enables side effects, which select a provider if
 * the user has not.
 */
export function useRampsProviders({ enableSideEffects = false }: { enableSideEffects?: boolean } = {}) {
  const regionCode = useSelector(selectUserRegion)?.regionCode ?? '';
  const isAllowed = useSelector(selectBasicFunctionalityEnabled);
  const record = useSelector(selectProviders);
  const assetId = useSelector(selectTokens).selected?.assetId;
  // The state is read when the effect runs, without a subscription, so a new order neither renders
  // the caller again nor repeats the selection.
  const { getState } = useStore<RootState>();
  const { isFetching } = useQuery({
    ...rampsProvidersOptions({ regionCode }),
    enabled: isAllowed && regionCode !== '',
  });
  const { data: providers } = record;

  // Runs again when the list or the token changes, as the earlier automatic choice may not serve
  // the new token. An empty list is skipped because there is nothing to choose from.
  useEffect(() => {
    if (enableSideEffects && providers.length > 0) chooseProvider(providers, assetId, getState());
  }, [enableSideEffects, providers, assetId, getState]);

  return useMemo(
    () => ({
      providers,
      selectedProvider: record.selected,
      setSelectedProvider,
      isLoading: record.isLoading || (isFetching && providers.length === 0),
      error: toUserText(record),
    }),
    [providers, record, isFetching],
  );
}

function chooseProvider(providers: RampsProvider[], assetId: string | undefined, state: RootState): void {
  const { RampsController } = EngineHolder.context;
  // Read from the controller, because the store may lag behind the user's latest choice.
  const { providers: current, providerAutoSelected } = RampsController.state;
  // A choice made by the user is final here; one that was made automatically may be replaced.
  if (current.selected && !providerAutoSelected) return;
  const completed = [
    ...completedOrdersFromRampsOrders(selectRampsOrders(state)),
    ...completedOrdersFromFiatOrders(getOrders(state)),
  ];
  // Completed orders from both the controller and the older fiat order state count towards the
  // preference.
  const preferred = determinePreferredProvider(completed, providers)?.provider;
  // Without a token, the preferred provider is taken unchecked. If it does not serve the token,
  // the controller picks one for that asset, and if there is neither a preference nor a token, the
  // selection stays as it is.
  if (preferred && (!assetId || providerServesAsset(preferred, assetId))) {
    // Skips the write if this provider is already selected.
    if (preferred.id !== current.selected?.id) RampsController.setSelectedProvider(preferred, { autoSelected: true });
  } else if (assetId) {
    RampsController.setSelectedProviderForAsset(assetId);
  }
}
