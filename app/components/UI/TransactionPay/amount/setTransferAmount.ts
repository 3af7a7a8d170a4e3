import { toHex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { updateAtomicBatchData, updateEditableParams } from '~/util/transaction-controller';
import { decodeTransferData, generateTransferData, TRANSFER_FUNCTION_SIGNATURE } from '~/util/transactions';

/** Changes how much a transfer moves, also where it is one call of a batch. */
export async function setTransferAmount(transaction: TransactionMeta, amount: bigint): Promise<void> {
  const { id: transactionId, nestedTransactions = [], txParams } = transaction;
  const index = nestedTransactions.findIndex(({ data }) => isTransfer(data));
  const data = index === -1 ? txParams.data : nestedTransactions[index]?.data;
  if (!data || !isTransfer(data)) throw new Error('The transaction holds no transfer whose amount could be set');
  const [toAddress] = decodeTransferData('transfer', data) ?? [];
  const transactionData = generateTransferData('transfer', { toAddress, amount: toHex(amount) });
  if (!transactionData) throw new Error('The amount cannot be written');
  if (index === -1) await updateEditableParams(transactionId, { data: transactionData, updateType: false });
  else await updateAtomicBatchData({ transactionId, transactionData, transactionIndex: index });
}

const isTransfer = (data: string | undefined) => data?.toLowerCase().startsWith(TRANSFER_FUNCTION_SIGNATURE) ?? false;
