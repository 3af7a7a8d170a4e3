import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { createGateSelector, selectRemoteFeatureFlags } from '~/util/remoteFeatureFlag';
import { getWildcardTokenListFromConfig } from '~/util/wildcardTokens';

const selectTokenList = (key: string) =>
  createSelector([(state: RootState) => selectRemoteFeatureFlags(state)[key]], (flag) =>
    getWildcardTokenListFromConfig(flag, key),
  );

/** Whether other tokens can be turned into kUSD. */
export const selectKusdConversionEnabledFlag = createGateSelector('kusdConversionEnabled');
/** Whether the list of tokens offers it. */
export const selectKusdConversionCtaEnabledFlag = createGateSelector('kusdConversionCtaEnabled');

/** What can be turned into kUSD, by hex chain id. */
export const selectKusdConvertibleTokenList = selectTokenList('kusdConvertibleTokens');
/** Whose pages offer to turn them into kUSD. */
export const selectKusdConversionCtaTokenList = selectTokenList('kusdConversionCtaTokens');
