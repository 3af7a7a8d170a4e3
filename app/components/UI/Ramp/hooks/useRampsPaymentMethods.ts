/*
 * Lets a query trigger the request for payment methods, but takes the methods, the selection and
 * the error from the controller's record in the store. The query's own data and error go unread.
 */
import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectPaymentMethods, selectProviders, selectTokens, selectUserRegion } from '~/selectors/rampsController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { rampsPaymentMethodsOptions } from '../queries/rampsQueries';
import { toUserText } from './useRampsCatalogue';

const setSelectedPaymentMethod = (id?: string | null) =>
  EngineHolder.context.RampsController.setSelectedPaymentMethod(id);

/** The payment methods of the selected provider for the selected token. */
export function useRampsPaymentMethods() {
  const regionCode = useSelector(selectUserRegion)?.regionCode ?? '';
  const isAllowed = useSelector(selectBasicFunctionalityEnabled);
  const providerId = useSelector(selectProviders).selected?.id ?? '';
  const assetId = useSelector(selectTokens).selected?.assetId;
  const record = useSelector(selectPaymentMethods);
  // Only the setting and the region gate the request; a missing provider or token does not stop
  // it.
  const { isFetching } = useQuery({
    ...rampsPaymentMethodsOptions({ regionCode, providerId, assetId }),
    enabled: isAllowed && regionCode !== '',
  });

  // `isFetching` counts only while the list is empty, so a refetch over 3 listed methods does not
  // by itself bring back the loading state.
  return useMemo(
    () => ({
      paymentMethods: record.data,
      selectedPaymentMethod: record.selected,
      setSelectedPaymentMethod,
      isLoading: record.isLoading || (isFetching && record.data.length === 0),
      error: toUserText(record),
    }),
    [record, isFetching],
  );
}
