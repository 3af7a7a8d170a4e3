/*
 * Recognizes perps deposits that ask for USDC on Arbitrum and redirects them to the perpetuals
 * account on HyperCore. Requests that do not match come back unchanged, as the same object.
 */
import { isSameHex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { ARBITRUM_USDC_ADDRESS, CHAIN_ID_ARBITRUM, CHAIN_ID_HYPERCORE, PERPS_DEPOSIT_TYPES } from '../../constants';
import type { TransactionPayQuoteRequest } from '../../types';
import { toHypercoreUsdc } from '../../utils/hypercore';

/** USDC in the perpetuals account on HyperCore. */
export const ACROSS_HYPERCORE_USDC_PERPS_ADDRESS = '0x2100000000000000000000000000000000000000';

export function isSupportedAcrossPerpsDepositRequest(
  { isPostQuote, targetChainId, targetTokenAddress }: TransactionPayQuoteRequest,
  transactionType: TransactionMeta['type'],
): boolean {
  // All four conditions must hold; a post-quote request, for example, keeps its own target even
  // for a perps deposit.
  return (
    PERPS_DEPOSIT_TYPES.some((type) => type === transactionType) &&
    !isPostQuote &&
    targetChainId === CHAIN_ID_ARBITRUM &&
    isSameHex(targetTokenAddress, ARBITRUM_USDC_ADDRESS)
  );
}

/** Sends a perps deposit directly to the exchange: its bridge would credit the provider instead of the user. */
export function normalizeAcrossRequest(
  request: TransactionPayQuoteRequest,
  transactionType: TransactionMeta['type'],
): TransactionPayQuoteRequest {
  if (!isSupportedAcrossPerpsDepositRequest(request, transactionType)) return request;
  // Chain, token and minimum change together, since the amount must be in units of the new token.
  // The result no longer targets Arbitrum, so normalizing it again does not convert the amount
  // twice.
  return {
    ...request,
    targetChainId: CHAIN_ID_HYPERCORE,
    targetTokenAddress: ACROSS_HYPERCORE_USDC_PERPS_ADDRESS,
    targetAmountMinimum: toHypercoreUsdc(request.targetAmountMinimum),
  };
}
