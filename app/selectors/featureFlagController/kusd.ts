import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { createGateSelector, selectRemoteFeatureFlags } from '~/util/remoteFeatureFlag';
import { getWildcardTokenListFromConfig } from '~/util/wildcardTokens';

const selectTokenList = (key: string) =>
  createSelector([(state: RootState) => selectRemoteFeatureFlags(state)[key]], (flag) =>
    getWildcardTokenListFromConfig(flag, key),
  );

export const selectKusdConversionEnabledFlag = createGateSelector('kusdConversionEnabled');
/** Whether the token list offers the conversion to kUSD. */
export const selectKusdConversionCtaEnabledFlag = createGateSelector('kusdConversionCtaEnabled');

/** The tokens that can be converted to kUSD, by hex chain id. */
export const selectKusdConvertibleTokenList = selectTokenList('kusdConvertibleTokens');
/** The tokens whose pages offer the conversion to kUSD. */
export const selectKusdConversionCtaTokenList = selectTokenList('kusdConversionCtaTokens');
