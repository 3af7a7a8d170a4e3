import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { getOrdersProviders } from '~/selectors/fiatOrders';
import { useRampSDK } from '../sdk/RampSDKProvider';
import { useRampSdkMethod } from '../sdk/useRampSdkMethod';
import { listCustomOffers, recommendCustomAction, sortQuotes } from './sortQuotes';

export function useQuotes(amount: number | string, walletAddress: string) {
  const { isBuy, selectedAsset, selectedFiatCurrencyId, selectedPaymentMethodId, selectedRegion } = useRampSDK();
  const paymentMethodIds = useMemo(
    () => (selectedPaymentMethodId ? [selectedPaymentMethodId] : null),
    [selectedPaymentMethodId],
  );
  const [{ data, isFetching, error }, query] = useRampSdkMethod(
    { method: isBuy ? 'getQuotes' : 'getSellQuotes', onMount: false },
    selectedRegion?.id,
    paymentMethodIds,
    selectedAsset?.id,
    selectedFiatCurrencyId ?? undefined,
    amount,
    walletAddress,
  );
  const { quotes, customActions, sorted } = data ?? {};
  return useMemo(
    () => ({ quotes, customActions, sorted, isFetching, error, query }),
    [quotes, customActions, sorted, isFetching, error, query],
  );
}

function useSortedQuotes(amount: number | string, walletAddress: string) {
  const answer = useQuotes(amount, walletAddress);
  const pastProviderIds = useSelector(getOrdersProviders);
  return useMemo(
    () => ({ ...answer, ...sortQuotes(answer.quotes, answer.sorted, pastProviderIds), pastProviderIds }),
    [answer, pastProviderIds],
  );
}

/** Adds the custom action of a provider that has no price. */
export function useQuotesAndCustomActions(amount: number | string, walletAddress: string) {
  const sorted = useSortedQuotes(amount, walletAddress);
  const { customActions, pastProviderIds, quotes, recommendedQuote } = sorted;
  return {
    ...sorted,
    customOffers: useMemo(() => listCustomOffers(quotes, customActions), [quotes, customActions]),
    recommendedCustomAction: recommendCustomAction(customActions, recommendedQuote, pastProviderIds),
  };
}
