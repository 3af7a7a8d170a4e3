import type { SecurityAlertResponse, TransactionBatchMeta } from '@nembra/transaction-controller';
import { useEffect, useRef } from 'react';
import { useStore } from 'react-redux';
import { ResultType } from '~/constants/securityAlerts';
import { validateRequest } from '~/core/SecurityAlerts';
import { selectSecurityAlertResponse } from '~/selectors/securityAlerts';
import type { RootState } from '~/store/types';
import { useTransactionBatchesMetadata } from '../../request/useTransactionMetadataRequest';

const GRAVEST_FIRST = [
  ResultType.Malicious,
  // A call without a verdict may be more dangerous than one with a warning.
  ResultType.RequestInProgress,
  ResultType.Warning,
  ResultType.Failed,
  ResultType.Benign,
];

const WARNINGS: readonly unknown[] = [ResultType.Malicious, ResultType.Warning];

/** Screens each call of a batch whose calls are sent one by one: no single transaction contains them all. */
export function useBatchScreening(): void {
  const batch = useTransactionBatchesMetadata();
  const store = useStore<RootState>();
  const screenedId = useRef<string>(undefined);
  useEffect(() => {
    if (!batch || batch.id === screenedId.current) return;
    screenedId.current = batch.id;
    const { chainId, from, origin, transactions } = batch;
    for (const [index, { params }] of transactions.entries()) {
      const id = getCallKey(batch.id, index);
      // The component may mount again, and a second check that fails would overwrite "known theft".
      if (WARNINGS.includes(selectSecurityAlertResponse(store.getState(), id)?.result_type)) continue;
      const txParams = { ...params, from };
      void validateRequest(
        { id, jsonrpc: '2.0', method: 'eth_sendTransaction', origin, params: [txParams] },
        { transactionMeta: { id, chainId, txParams } },
      );
    }
  }, [batch, store]);
}

/** A batch is as dangerous as its worst call. */
export function selectBatchVerdict(state: RootState, batch: TransactionBatchMeta): SecurityAlertResponse | undefined {
  const verdicts = batch.transactions.map((_, index) =>
    selectSecurityAlertResponse(state, getCallKey(batch.id, index)),
  );
  return GRAVEST_FIRST.map((type) => verdicts.find((verdict) => verdict?.result_type === type)).find(Boolean);
}

const getCallKey = (batchId: string, index: number) => `${batchId}:${index}`;
