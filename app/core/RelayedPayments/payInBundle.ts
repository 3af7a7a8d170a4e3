import { ORIGIN_NEMBRA } from '@nembra/primitives';
import {
  type GasFeeToken,
  type PublishHookResult,
  type TransactionMeta,
  TransactionType,
} from '@nembra/transaction-controller';
import { generateTransferData } from '~/util/transactions';
import type { PublishHooksMessenger } from './types';

/** Publishes a signed transaction in one bundle with the payment of its fee. */
export function payInBundle(
  { id, chainId: _chainId, networkClientId, txParams }: TransactionMeta,
  { amount, gasTransfer, maxFeePerGas, maxPriorityFeePerGas, recipient, tokenAddress }: GasFeeToken,
  messenger: PublishHooksMessenger,
): Promise<PublishHookResult> {
  const { from, to, data, value } = txParams;
  return new Promise((resolve, reject) => {
    const fee = {
      to: tokenAddress,
      data: generateTransferData('transfer', { toAddress: recipient, amount }) as `0x${string}`,
      gas: gasTransfer,
      maxFeePerGas: txParams.maxFeePerGas ?? maxFeePerGas,
      maxPriorityFeePerGas: txParams.maxPriorityFeePerGas ?? maxPriorityFeePerGas,
    };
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
          { params: fee, type: TransactionType.gasPayment },
        ],
      })
      .catch(reject);
  });
}
