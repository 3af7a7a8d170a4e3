import { type CardFundingToken, toCardFundingToken } from '@nembra/card-controller';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { selectCardHomeData } from '~/selectors/cardController';

/** The token from which the next purchase is paid. */
export function usePriorityToken(): CardFundingToken | undefined {
  const asset = useSelector(selectCardHomeData)?.primaryFundingAsset;
  return useMemo(() => asset && toCardFundingToken(asset), [asset]) ?? undefined;
}
