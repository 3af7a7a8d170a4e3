import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { readTokensByChain, type TokensByChain } from '~/util/pay';
import { createGateSelector } from '~/util/remoteFeatureFlag';
import { selectRemoteFeatureFlags } from './index';

/** Whether a token's page offers a deposit beside the balance. */
export const selectMoneyAssetOverviewBalanceCtaEnabledFlag = createGateSelector('moneyAssetOverviewBalanceCtaEnabled');
/** Whether a token's page offers a deposit among its buttons. */
export const selectMoneyAssetOverviewFooterCtaEnabledFlag = createGateSelector('moneyAssetOverviewFooterCtaEnabled');
export const selectMoneyEarnBannerEnabledFlag = createGateSelector('moneyEarnBannerEnabled');

/** The tokens on whose pages a deposit into the money account is offered. */
export const selectMoneyDepositCtaTokens = createSelector(
  [(state: RootState) => selectRemoteFeatureFlags(state).moneyDepositCtaTokens],
  (flag): TokensByChain => readTokensByChain(flag),
);
