import { buildEvmCaip19AssetId, type Hex } from '@nembra/primitives';
import { useCallback } from 'react';
import { Engine } from '~/core/Engine';
import type { PayToken } from '~/selectors/payTokens';
import { isMatchingPayToken } from '~/util/pay';
import { useTransactionPayRequiredTokens } from '../state/payData';
import { CustomAmountStage } from './CustomAmountStage';
import { createPayView } from './createPayView';

/** Brings in a token that the calls of a site need and the account lacks. */
export const auxiliaryFundsView = createPayView({
  title: 'pay.add_funds',
  subTitle: 'pay.site_needs_funds',
  getToken: ({ chainId, txParams }) => {
    const address = txParams.to as Hex;
    const { symbol = '', decimals = 0 } =
      Engine.context.AssetsController.state.assetsInfo[buildEvmCaip19AssetId(address, chainId)] ?? {};
    return { address, chainId, symbol, decimals };
  },
  getInitialUsd: ({ id }) => Engine.context.TransactionPayController.state.transactionData[id]?.tokens[0]?.amountUsd,
  getInitialStage: () => CustomAmountStage.Review,
  isAmountFixed: true,
  returnsToSource: true,
});

/** The account has too little of the required token, so only other tokens can pay. */
export function useIsOtherToken(): (token: PayToken) => boolean {
  const required = useTransactionPayRequiredTokens();
  return useCallback((token) => !required?.some((needed) => isMatchingPayToken(needed, token)), [required]);
}
