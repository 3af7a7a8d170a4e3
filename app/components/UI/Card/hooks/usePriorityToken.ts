import { type CardFundingToken, isSameFundingAsset, toCardFundingToken } from '@nembra/card-controller';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { selectCardFundingTokens, selectCardHomeData } from '~/selectors/cardController';

/** Returns the token that pays for the next purchase. */
export function usePriorityToken(): CardFundingToken | undefined {
  const asset = useSelector(selectCardHomeData)?.primaryFundingAsset;
  const tokens = useSelector(selectCardFundingTokens);
  return useMemo(() => {
    if (!asset) return undefined;
    const listed = tokens.find((token) => isSameFundingAsset({ ...token, chainId: token.caipChainId }, asset));
    return toCardFundingToken(asset, listed?.isMoneyAccountEntry);
  }, [asset, tokens]);
}
