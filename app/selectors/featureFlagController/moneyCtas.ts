import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { readTokensByChain, type TokensByChain } from '~/util/pay';
import { createGateSelector } from '~/util/remoteFeatureFlag';
import { selectRemoteFeatureFlags } from './index';

/** Beside the balance on a token's page. */
export const selectMoneyAssetOverviewBalanceCtaEnabledFlag = createGateSelector('moneyAssetOverviewBalanceCtaEnabled');
/** Among the buttons of a token's page. */
export const selectMoneyAssetOverviewFooterCtaEnabledFlag = createGateSelector('moneyAssetOverviewFooterCtaEnabled');
export const selectMoneyEarnBannerEnabledFlag = createGateSelector('moneyEarnBannerEnabled');

/** The tokens on whose pages a deposit into the money account is offered. */
export const selectMoneyDepositCtaTokens = createSelector(
  [(state: RootState) => selectRemoteFeatureFlags(state).moneyDepositCtaTokens],
  (flag): TokensByChain => readTokensByChain(flag),
);
