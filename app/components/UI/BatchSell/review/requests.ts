import {
  type BridgeQuoteRequest,
  type BridgeToken,
  FeatureId,
  type QuoteRequestContext,
} from '@nembra/bridge-controller';
import { BigNumber } from 'bignumber.js';
import { buildQuoteRequest, getAssetIdOfBridgeToken, getSecurityWarnings } from '~/util/swaps';
import { type BatchSellSlippages, getBatchSellSlippage } from '../slippage';

export type BatchSellRequest = { assetId: string; quoteRequest: BridgeQuoteRequest; context: QuoteRequestContext };

type RequestInputs = {
  batchSellSlippages: BatchSellSlippages;
  /** By asset id, in whole tokens. */
  batchSellSourceTokenAmounts: Readonly<Record<string, string | undefined>>;
  destToken: BridgeToken | undefined;
  smartTransactionsEnabled: boolean;
  sourceTokens: readonly BridgeToken[];
  walletAddress: string | undefined;
  /** The price of one US dollar in the user's currency. */
  dollarRate?: number;
};

/** Creates one quote request for each token with an amount. */
export function buildBatchSellQuoteRequestData({
  batchSellSlippages,
  batchSellSourceTokenAmounts,
  destToken,
  smartTransactionsEnabled,
  sourceTokens,
  walletAddress,
  dollarRate,
}: RequestInputs): BatchSellRequest[] {
  if (!destToken || !walletAddress) return [];
  const common = {
    stx_enabled: smartTransactionsEnabled,
    token_symbol_destination: destToken.symbol,
    token_security_type_destination: destToken.securityData?.type ?? null,
    security_warnings: getSecurityWarnings(destToken),
    feature_id: FeatureId.BATCH_SELL,
  };
  return sourceTokens.flatMap((sourceToken) => {
    const assetId = getAssetIdOfBridgeToken(sourceToken);
    const amount = assetId && batchSellSourceTokenAmounts[assetId];
    if (!assetId || !amount) return [];
    const quoteRequest = buildQuoteRequest({
      sourceToken,
      destToken,
      sourceTokenAmount: amount,
      slippage: getBatchSellSlippage(batchSellSlippages, assetId),
      walletAddress,
    });
    if (!quoteRequest) return [];
    const worth = new BigNumber(amount).times(sourceToken.currencyExchangeRate ?? 0).div(dollarRate || 1);
    const context = { ...common, token_symbol_source: sourceToken.symbol, usd_amount_source: worth.toNumber() };
    return [{ assetId, quoteRequest, context }];
  });
}
