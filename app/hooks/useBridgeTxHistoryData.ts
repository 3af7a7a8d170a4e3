import { type BridgeHistoryItem, findBridgeHistoryItem } from '@nembra/bridge-status-controller';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { selectBridgeHistory } from '~/selectors/bridge';

/** The wallet's history record of a transaction's swap or bridge. */
export function useBridgeTxHistoryData({ evmTxMeta }: { evmTxMeta: TransactionMeta | undefined }): {
  bridgeTxHistoryItem: BridgeHistoryItem | undefined;
} {
  const bridgeHistory = useSelector(selectBridgeHistory);
  return useMemo(() => {
    if (!evmTxMeta) return { bridgeTxHistoryItem: undefined };
    const { id: transactionMetaId, actionId: transactionActionId, hash: transactionHash } = evmTxMeta;
    const known = { bridgeHistory, transactionMetaId, transactionActionId, transactionHash };
    return { bridgeTxHistoryItem: findBridgeHistoryItem(known) };
  }, [bridgeHistory, evmTxMeta]);
}
