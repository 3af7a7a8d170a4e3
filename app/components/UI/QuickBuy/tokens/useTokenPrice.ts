import type { BridgeToken } from '@nembra/bridge-controller';
import { useQuery } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import { MINUTE } from '~/constants/time';
import { apiClient } from '~/core/apiClient';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { getAssetIdOfBridgeToken } from '~/util/swaps';

/**
 * The price of one whole token in the user's currency. For a token that the user holds, the wallet's own price is used.
 */
export function useTokenPrice(token: BridgeToken | undefined): number | undefined {
  const currency = useSelector(selectCurrentCurrency);
  const known = token?.currencyExchangeRate;
  const assetId = token && !known ? getAssetIdOfBridgeToken(token) : undefined;
  const options = apiClient.prices.getV3SpotPricesQueryOptions(
    assetId ? [assetId] : [],
    { currency },
    { staleTime: MINUTE },
  );
  const { data } = useQuery(options);
  const [price] = Object.values(data ?? {});
  return known ?? price?.price ?? undefined;
}
