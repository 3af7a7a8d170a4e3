/*
 * Redirects payments from or to the perpetuals exchange so that they name HyperCore and its USDC.
 * Chain, token and amount are replaced together, because HyperCore counts USDC in other units than
 * the wallet does. Requests that do not concern the exchange are returned unchanged.
 */
import { isSameHex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { ARBITRUM_USDC_ADDRESS, CHAIN_ID_ARBITRUM, CHAIN_ID_HYPERCORE } from '../../constants';
import type { TransactionPayQuoteRequest } from '../../types';
import { toHypercoreUsdc } from '../../utils/hypercore';
import { paysPerpsBridge } from '../../utils/paidCalls';

/** USDC of the account for perpetuals on HyperCore. */
export const SERVER_HYPERCORE_USDC_PERPS_ADDRESS = '0x2100000000000000000000000000000000000000';

export function isServerPerpsDepositRequest(
  { isPostQuote, targetChainId, targetTokenAddress }: TransactionPayQuoteRequest,
  transaction: TransactionMeta,
): boolean {
  return (
    !isPostQuote &&
    targetChainId === CHAIN_ID_ARBITRUM &&
    isSameHex(targetTokenAddress, ARBITRUM_USDC_ADDRESS) &&
    paysPerpsBridge(transaction)
  );
}

/** Pays the exchange directly: a deposit through its bridge would credit the provider. */
export function normalizeServerPerpsRequest(
  request: TransactionPayQuoteRequest,
  transaction: TransactionMeta,
): TransactionPayQuoteRequest {
  // Comes before the deposit check, so a payment out of the exchange has only its source replaced
  // and keeps its target as requested.
  if (request.isHyperliquidSource) {
    return {
      ...request,
      sourceChainId: CHAIN_ID_HYPERCORE,
      sourceTokenAddress: SERVER_HYPERCORE_USDC_PERPS_ADDRESS,
      sourceTokenAmount: toHypercoreUsdc(request.sourceTokenAmount),
    };
  }
  // The target must be USDC on Arbitrum and the transaction must pay the bridge; one condition
  // alone leaves the request as it is.
  if (!isServerPerpsDepositRequest(request, transaction)) return request;
  return {
    ...request,
    targetChainId: CHAIN_ID_HYPERCORE,
    targetTokenAddress: SERVER_HYPERCORE_USDC_PERPS_ADDRESS,
    targetAmountMinimum: toHypercoreUsdc(request.targetAmountMinimum),
  };
}
