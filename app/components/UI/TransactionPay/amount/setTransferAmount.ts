import { toHex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { updateAtomicBatchData, updateEditableParams } from '~/util/transaction-controller';
import { decodeTransferData, generateTransferData, TRANSFER_FUNCTION_SIGNATURE } from '~/util/transactions';

const GAS_MULTIPLIER = 1.5;

/** Changes the amount of a transfer, even if it is one call of a batch. */
export async function setTransferAmount(transaction: TransactionMeta, amount: bigint): Promise<void> {
  const { id: transactionId, nestedTransactions = [], networkClientId, txParams } = transaction;
  const index = nestedTransactions.findIndex(({ data }) => isTransfer(data));
  const data = index === -1 ? txParams.data : nestedTransactions[index]?.data;
  if (!data || !isTransfer(data)) throw new Error('The transaction holds no transfer whose amount could be set');
  const [toAddress] = decodeTransferData('transfer', data) ?? [];
  const transactionData = generateTransferData('transfer', { toAddress, amount: toHex(amount) });
  if (!transactionData) throw new Error('The amount cannot be written');
  if (index !== -1) {
    await updateAtomicBatchData({ transactionId, transactionData, transactionIndex: index });
    return;
  }
  // The gas was estimated for an empty transfer, and a first payment to an address costs more, so drop the estimate.
  const { gas: _old, ...params } = txParams;
  const { TransactionController } = EngineHolder.context;
  const { gas } = await TransactionController.estimateGasBuffered(
    { ...params, data: transactionData },
    GAS_MULTIPLIER,
    networkClientId,
  );
  await updateEditableParams(transactionId, { data: transactionData, gas, updateType: false });
}

const isTransfer = (data: string | undefined) => data?.toLowerCase().startsWith(TRANSFER_FUNCTION_SIGNATURE) ?? false;
