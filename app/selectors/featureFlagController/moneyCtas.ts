import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { readTokensByChain, type TokensByChain } from '~/util/pay';
import { validatedVersionGatedFeatureFlag } from '~/util/remoteFeatureFlag';
import { selectRemoteFeatureFlags } from './index';

const isOn = (key: string) => (state: RootState) =>
  validatedVersionGatedFeatureFlag(selectRemoteFeatureFlags(state)[key]) ?? false;

/** Beside the balance on a token's page. */
export const selectMoneyAssetOverviewBalanceCtaEnabledFlag = isOn('moneyAssetOverviewBalanceCtaEnabled');
/** Among the buttons of a token's page. */
export const selectMoneyAssetOverviewFooterCtaEnabledFlag = isOn('moneyAssetOverviewFooterCtaEnabled');
export const selectMoneyEarnBannerEnabledFlag = isOn('moneyEarnBannerEnabled');

/** The tokens on whose pages a deposit into the money account is offered. */
export const selectMoneyDepositCtaTokens = createSelector(
  [(state: RootState) => selectRemoteFeatureFlags(state).moneyDepositCtaTokens],
  (flag): TokensByChain => readTokensByChain(flag),
);
