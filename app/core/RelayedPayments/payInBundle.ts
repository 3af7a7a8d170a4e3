import { ORIGIN_NEMBRA } from '@nembra/primitives';
import type { GasFeeToken, PublishHookResult, TransactionMeta } from '@nembra/transaction-controller';
import { getTransferTransaction } from './gasFeeToken';
import type { PublishHooksMessenger } from './types';

/** Publishes a signed transaction in one bundle with the payment of its fee. */
export function payInBundle(
  { id, networkClientId, txParams }: TransactionMeta,
  gasFeeToken: GasFeeToken,
  messenger: PublishHooksMessenger,
): Promise<PublishHookResult> {
  const { from, to, data, value } = txParams;
  const { type, ...fee } = getTransferTransaction(gasFeeToken);
  // The same price as for the transaction itself, which the user has seen.
  const { maxFeePerGas = fee.maxFeePerGas, maxPriorityFeePerGas = fee.maxPriorityFeePerGas } = txParams;
  return new Promise((resolve, reject) => {
    messenger
      .call('TransactionController:addTransactionBatch', {
        from,
        networkClientId,
        origin: ORIGIN_NEMBRA,
        isInternal: true,
        requireApproval: false,
        disable7702: true,
        // One by one the first would go out without its fee.
        disableSequential: true,
        transactions: [
          { params: { to, data, value }, existingTransaction: { id, onPublish: resolve } },
          { params: { ...fee, maxFeePerGas, maxPriorityFeePerGas }, type },
        ],
      })
      .catch(reject);
  });
}
