import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { selectKusdConvertibleTokenList } from '~/selectors/featureFlagController/kusd';
import { isKusdConvertible } from '~/selectors/kusd';
import type { PayToken } from '~/selectors/payTokens';

/** Returns a function that says whether a token can be converted to kUSD. */
export function useIsKusdConvertible(): (token: PayToken) => boolean {
  const list = useSelector(selectKusdConvertibleTokenList);
  return useCallback((token) => isKusdConvertible(token, list), [list]);
}
