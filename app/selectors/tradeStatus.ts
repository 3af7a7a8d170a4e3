/*
 * Tells how a submitted trade is doing and how much it brought in. Both selectors look for a
 * bridge history item first; the status falls back to the wallet's own transaction, while the
 * amount has no such fallback.
 */
import { StatusTypes } from '@nembra/bridge-controller';
import { findBridgeHistoryItem } from '@nembra/bridge-status-controller';
import { fromTokenMinimalUnit } from '@nembra/primitives';
import { TransactionStatus } from '@nembra/transaction-controller';
import type { RootState } from '~/store/types';
import { selectBridgeHistory } from './bridge';

export const PostTradeStatus = { InProgress: 'in_progress', Success: 'success', Failed: 'failed' } as const;
export type PostTradeStatus = (typeof PostTradeStatus)[keyof typeof PostTradeStatus];

export type TradeReference = { transactionMetaId?: string; transactionHash?: string };

/**
 * Final states of bridges and transactions in one table. A status that is not listed here counts
 * as in progress.
 */
const ENDS: Partial<Record<string, PostTradeStatus>> = {
  [StatusTypes.COMPLETE]: PostTradeStatus.Success,
  [StatusTypes.FAILED]: PostTradeStatus.Failed,
  [TransactionStatus.confirmed]: PostTradeStatus.Success,
  [TransactionStatus.failed]: PostTradeStatus.Failed,
  [TransactionStatus.dropped]: PostTradeStatus.Failed,
  [TransactionStatus.rejected]: PostTradeStatus.Failed,
};

/**
 * The status of a trade. For a bridge it comes from the bridge history, because the transaction only covers the source
 * chain.
 */
export function selectTradeStatus(
  state: RootState,
  { transactionMetaId, transactionHash }: TradeReference,
): PostTradeStatus {
  const item = findBridgeHistoryItem({ bridgeHistory: selectBridgeHistory(state), transactionMetaId, transactionHash });
  if (item) return ENDS[item.status.status] ?? PostTradeStatus.InProgress;
  // The hash is compared only when one is given, as otherwise any transaction still without a hash
  // would match.
  const record = state.engine.backgroundState.TransactionController?.transactions.find(
    ({ id, hash }) => id === transactionMetaId || (transactionHash !== undefined && hash === transactionHash),
  );
  // A trade that is found nowhere is also reported as in progress.
  return ENDS[record?.status ?? ''] ?? PostTradeStatus.InProgress;
}

/** The received amount in whole tokens, once it is known. The price may have moved since the quote. */
export function selectReceivedAmount(state: RootState, reference: TradeReference): string | undefined {
  const { quote, status } = findBridgeHistoryItem({ bridgeHistory: selectBridgeHistory(state), ...reference }) ?? {};
  const amount = status?.destChain?.amount;
  // The amount arrives in minimal units: 1500000 with 6 decimals gives 1.5.
  return quote && amount ? fromTokenMinimalUnit(amount, quote.destAsset.decimals) : undefined;
}
