/*
 * Creates, reads, cancels and settles wallet purchases on the back end. Every answer is parsed
 * against the configuration and the session's wallet, then compared with what was asked, so an
 * answer about another purchase, amount or transfer throws instead of reaching the caller.
 */
import {
  assertIdMatches,
  assertTransactionProofMatches,
  parseWalletPurchase,
  requireVornPositiveAmount,
  VornApiError,
  type VornPublicConfig,
  type VornWalletPurchase,
  type VornWalletSession,
} from '@nembra/vorn-protocol';
import type { VornRequestOptions } from './api';
import { requestWorkflow } from './workflow-requests';

/** Either cancels the purchase or reports the transfer that has paid it. */
export type VornPurchaseAction = 'cancel' | { txHash: string; logIndex: number };

/** Creates a purchase. `paymentAmount` is in raw USDT. Sending the same request id again returns the same purchase. */
export async function createVornWalletPurchase(
  config: VornPublicConfig,
  session: VornWalletSession,
  paymentAmount: string,
  requestId: string,
  options: VornRequestOptions = {},
): Promise<VornWalletPurchase> {
  requireVornPositiveAmount(paymentAmount, 'wallet purchase paymentAmount');
  const body = { paymentAmount, requestId };
  // The request id also goes along as the last argument. A caller that retries must reuse it,
  // since a new id could create a second purchase.
  const answer = await requestWorkflow(config, session, '/api/v1/wallet-purchases', 'POST', body, options, requestId);
  const purchase = parseWalletPurchase(answer, config, session.wallet);
  // The amounts are compared as text, so '0100' and '100' would not match although their values
  // are equal.
  if (purchase.paymentAmount !== paymentAmount || purchase.requestId !== requestId) {
    throw new VornApiError('VORN wallet purchase does not match request');
  }
  return purchase;
}

export async function readVornWalletPurchase(
  config: VornPublicConfig,
  session: VornWalletSession,
  id: string,
  options: VornRequestOptions = {},
): Promise<VornWalletPurchase> {
  const answer = await requestWorkflow(config, session, pathOf(id), 'GET', undefined, options);
  return readPurchase(answer, config, session, id);
}

export async function updateVornWalletPurchase(
  config: VornPublicConfig,
  session: VornWalletSession,
  { id }: VornWalletPurchase,
  action: VornPurchaseAction,
  options: VornRequestOptions = {},
): Promise<VornWalletPurchase> {
  if (action === 'cancel') {
    const answer = await requestWorkflow(config, session, `${pathOf(id)}/cancel`, 'POST', undefined, options);
    return readPurchase(answer, config, session, id);
  }
  // Only the object form is left here. The log index is needed because one transaction can contain
  // several transfers.
  const { txHash, logIndex } = action;
  const answer = await requestWorkflow(
    config,
    session,
    `${pathOf(id)}/payment-tx`,
    'POST',
    { txHash, logIndex },
    options,
  );
  const purchase = readPurchase(answer, config, session, id);
  const { paymentTxHash, paymentLogIndex } = purchase;
  assertTransactionProofMatches(paymentTxHash, paymentLogIndex, txHash, logIndex, 'wallet purchase payment');
  return purchase;
}

function readPurchase(answer: unknown, config: VornPublicConfig, session: VornWalletSession, id: string) {
  const purchase = parseWalletPurchase(answer, config, session.wallet);
  // The parser is not told which purchase was asked for, so the id is compared separately.
  assertIdMatches(purchase.id, id, 'wallet purchase id');
  return purchase;
}

/**
 * Encoding keeps an id within one path segment: 'a/b' becomes 'a%2Fb'.
 */
const pathOf = (id: string) => `/api/v1/wallet-purchases/${encodeURIComponent(id)}` as const;
