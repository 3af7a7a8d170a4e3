import { ZERO_ADDRESS } from '@nembra/primitives';
import {
  type TransactionBatchMeta,
  type TransactionMeta,
  TransactionStatus,
  TransactionType,
} from '@nembra/transaction-controller';
import { useSelector } from 'react-redux';
import { selectCurrentApproval } from '~/selectors/approvalController';
import { selectTransactionBatchMetadataById, selectTransactionMetadataById } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';
import { useGasFeeModalTransaction } from './GasFeeModalTransactionProvider';

const PLACEHOLDER: TransactionMeta = {
  id: '',
  chainId: '0x123456',
  networkClientId: '',
  status: TransactionStatus.rejected,
  time: 0,
  txParams: { from: ZERO_ADDRESS },
  type: TransactionType.simpleSend,
};

export function useTransactionMetadataRequest(): TransactionMeta | undefined {
  const { transactionId } = useGasFeeModalTransaction();
  return useSelector((state: RootState) =>
    selectTransactionMetadataById(state, transactionId ?? selectCurrentApproval(state)?.id),
  );
}

/** For components that are only drawn for a transaction. They get a placeholder in the moment when it disappears. */
export function useTransactionMetadataOrThrow(): TransactionMeta {
  return useTransactionMetadataRequest() ?? PLACEHOLDER;
}

export function useTransactionBatchesMetadata(): TransactionBatchMeta | undefined {
  return useSelector((state: RootState) => selectTransactionBatchMetadataById(state, selectCurrentApproval(state)?.id));
}
