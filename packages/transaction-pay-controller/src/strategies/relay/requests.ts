import { isSameHex } from '@nembra/primitives';
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import {
  ARBITRUM_USDC_ADDRESS,
  CHAIN_ID_ARBITRUM,
  CHAIN_ID_HYPERCORE,
  CHAIN_ID_POLYGON,
  HYPERCORE_USDC_ADDRESS,
  PERPS_DEPOSIT_TYPES,
  POLYGON_USDCE_ADDRESS,
  TokenAddressTarget,
} from '../../constants';
import { getHyperliquidActivationFeeConfig } from '../../flags';
import type { TransactionPayControllerMessenger, TransactionPayQuoteRequest } from '../../types';
import { askService } from '../../utils/askService';
import { toHypercoreUsdc } from '../../utils/hypercore';
import { normalizeTokenAddress } from '../../utils/tokens';
import { hasPayType } from '../../utils/transactions';
import { log } from './log';

/** A request without an amount gets no quote. */
export const isRelayQuoteRequest = (request: TransactionPayQuoteRequest): boolean =>
  request.targetAmountMinimum !== '0' ||
  Boolean(request.isPostQuote) ||
  Boolean(request.isMaxAmount && BigInt(request.sourceTokenAmount) > 0n);

export function normalizeRequest(
  request: TransactionPayQuoteRequest,
  transaction: TransactionMeta,
): TransactionPayQuoteRequest {
  const { isPostQuote, skipProcessTransactions, sourceChainId, targetChainId, targetTokenAddress } = request;
  const normalized = {
    ...request,
    sourceTokenAddress: normalizeTokenAddress(request.sourceTokenAddress, sourceChainId, TokenAddressTarget.Relay),
    targetTokenAddress: normalizeTokenAddress(targetTokenAddress, targetChainId, TokenAddressTarget.Relay),
  };
  // A deposit through the exchange's bridge would credit the provider; the exchange itself credits the user.
  const isPerpsDeposit =
    hasPayType(transaction, PERPS_DEPOSIT_TYPES) &&
    (!isPostQuote || skipProcessTransactions === false) &&
    targetChainId === CHAIN_ID_ARBITRUM &&
    isSameHex(targetTokenAddress, ARBITRUM_USDC_ADDRESS);
  if (isPerpsDeposit) {
    normalized.targetChainId = CHAIN_ID_HYPERCORE;
    normalized.targetTokenAddress = HYPERCORE_USDC_ADDRESS;
    normalized.targetAmountMinimum = toHypercoreUsdc(request.targetAmountMinimum);
    log('Converting Arbitrum Hyperliquid deposit to direct deposit', { request, normalized });
  }
  if (request.isHyperliquidSource) {
    normalized.sourceChainId = CHAIN_ID_HYPERCORE;
    normalized.sourceTokenAddress = HYPERCORE_USDC_ADDRESS;
    normalized.sourceTokenAmount = toHypercoreUsdc(request.sourceTokenAmount || '0');
  }
  // The deposit wallet unwraps its money before it reaches the provider.
  if (request.isPolymarketDepositWallet && sourceChainId === CHAIN_ID_POLYGON) {
    normalized.sourceTokenAddress = POLYGON_USDCE_ADDRESS;
  }
  return normalized;
}

/** The exchange charges one dollar for the first payment to an unknown account. */
export async function applyHyperliquidActivationFee(
  request: TransactionPayQuoteRequest,
  messenger: TransactionPayControllerMessenger,
  _transaction: TransactionMeta,
  signal: AbortSignal,
): Promise<TransactionPayQuoteRequest> {
  if (!request.isHyperliquidSource) return request;
  const config = getHyperliquidActivationFeeConfig(messenger, TransactionType.perpsWithdraw);
  if (!config.enabled) return request;
  const { hyperliquidUrl } = messenger.call('TransactionPayController:getServices');
  const question = { type: 'preTransferCheck', user: request.from, source: request.from };
  const answer = await askService(`${hyperliquidUrl}/info`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(question),
    signal,
  }).catch(() => undefined);
  const fee = Number((answer as { fee?: unknown } | undefined)?.fee ?? 0);
  if (!(fee > 0)) return request;
  const feeRaw = toHypercoreUsdc(new BigNumber(config.amountUsd).shiftedBy(6).integerValue().toFixed());
  const left = BigInt(request.sourceTokenAmount) - BigInt(feeRaw);
  if (left <= 0n) throw new Error('The withdrawal does not cover the activation fee');
  return { ...request, hyperliquidActivationFeeUsd: String(config.amountUsd), sourceTokenAmount: String(left) };
}
