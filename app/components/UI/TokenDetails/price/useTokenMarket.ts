import type { MarketData } from '@nembra/api-platform-client';
import { useQuery } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import { MINUTE } from '~/constants/time';
import { apiClient } from '~/core/apiClient';
import { selectAssetsPrice } from '~/selectors/assets/assetsState';
import { selectIsPriceOld } from '~/selectors/assets/holdingsStatus';
import { selectIsOffline } from '~/selectors/connectivityController';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { selectBasicFunctionalityEnabled, selectShowFiatInTestnets } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { isWalletAssetTestNetwork } from '~/util/assets';
import type { Token } from '../useToken';

export type TokenMarket = {
  /** In the user's currency. Undefined for a token without a price. */
  figures?: MarketData;
  currency: string;
  isLoading: boolean;
  /** The figures are the last known ones: they could not be refreshed. */
  isOld: boolean;
  /** Whether the price service may be asked about this token. */
  mayAsk: boolean;
  /** The service cannot be reached, so it is unknown whether the token has a price. */
  isUnreachable: boolean;
};

/** The token's price as the wallet's lists show it; for a token that the wallet does not track, the service's price. */
export function useTokenMarket({ assetId, chainId }: Pick<Token, 'assetId' | 'chainId'>): TokenMarket {
  const currency = useSelector(selectCurrentCurrency);
  const isOffline = useSelector(selectIsOffline);
  const hasValue = useSelector(selectShowFiatInTestnets) || !isWalletAssetTestNetwork(chainId);
  const mayAsk = useSelector(selectBasicFunctionalityEnabled) && hasValue && assetId !== undefined;
  const followed = useSelector((state: RootState) => assetId && selectAssetsPrice(state)[assetId]);
  const isFollowedOld = useSelector((state: RootState) => Boolean(assetId && selectIsPriceOld(state, assetId)));
  const { data, isLoading, isError } = useQuery(
    apiClient.prices.getV3SpotPricesQueryOptions(
      assetId ? [assetId] : [],
      { currency },
      { enabled: mayAsk && !followed && !isOffline, retry: false, refetchInterval: MINUTE },
    ),
  );

  const known = followed ?? (assetId && data?.[assetId]);
  const figures = hasValue && known?.price ? known : undefined;
  const isUnreachable = !figures && mayAsk && (isError || isOffline);
  const isOld = isOffline || (followed ? isFollowedOld : isError || !mayAsk);
  return { figures, currency, isOld, mayAsk, isLoading: isLoading && !figures, isUnreachable };
}
