import { ORIGIN_NEMBRA } from '@nembra/primitives';
import type {
  GasFeeToken,
  NestedTransaction,
  PublishHookResult,
  TransactionMeta,
} from '@nembra/transaction-controller';
import { getTransferTransaction } from './gasFeeToken';
import type { PublishHooksMessenger } from './types';

/**
 * Returns the transfer that pays the fee within the bundle. It uses the gas price of the transaction itself, which the
 * user has seen.
 */
export function getBundledFeeTransfer(
  { txParams }: Pick<TransactionMeta, 'txParams'>,
  gasFeeToken: GasFeeToken,
): NestedTransaction {
  const transfer = getTransferTransaction(gasFeeToken);
  const { maxFeePerGas = transfer.maxFeePerGas, maxPriorityFeePerGas = transfer.maxPriorityFeePerGas } = txParams;
  return { ...transfer, maxFeePerGas, maxPriorityFeePerGas };
}

/** Publishes a signed transaction in one bundle with the payment of its fee. */
export function payInBundle(
  transactionMeta: TransactionMeta,
  gasFeeToken: GasFeeToken,
  messenger: PublishHooksMessenger,
): Promise<PublishHookResult> {
  const { id, networkClientId, txParams } = transactionMeta;
  const { from, to, data, value } = txParams;
  const { type, ...params } = getBundledFeeTransfer(transactionMeta, gasFeeToken);
  return new Promise((resolve, reject) => {
    messenger
      .call('TransactionController:addTransactionBatch', {
        from,
        networkClientId,
        origin: ORIGIN_NEMBRA,
        isInternal: true,
        requireApproval: false,
        disable7702: true,
        // If they were published one by one, the first would go out without its fee.
        disableSequential: true,
        transactions: [
          { params: { to, data, value }, existingTransaction: { id, onPublish: resolve } },
          { params, type },
        ],
      })
      .catch(reject);
  });
}
