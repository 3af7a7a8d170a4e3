import { type BridgeHistoryItem, findBridgeHistoryItem } from '@nembra/bridge-status-controller';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { selectBridgeHistory } from '~/selectors/bridge';

/** What the wallet has noted of the swap or bridge that a transaction belongs to. */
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
