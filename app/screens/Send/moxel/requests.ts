import type { WalletMoxelAnswers } from '@nembra/keyring-records';
import { MoxelNotAskedError } from '@nembra/moxel-utils';
import type { InternalAccount } from '@nembra/primitives';
import { askWalletMoxel } from '~/core/Moxels';

/** Checks while the user types whether the amount can be sent. */
export function validateAmountMultichain(
  account: InternalAccount,
  params: Omit<WalletMoxelAnswers['onAmountInput']['params'], 'accountId'> & { accountId?: string },
): Promise<WalletMoxelAnswers['onAmountInput']['answer']> {
  return askWalletMoxel(account, 'onAmountInput', params as WalletMoxelAnswers['onAmountInput']['params']);
}

/** Passes the payment to the Moxel, which shows it and sends it after the user confirms. */
export async function sendMultichainTransactionForReview(
  account: InternalAccount,
  params: WalletMoxelAnswers['confirmSend']['params'],
): Promise<WalletMoxelAnswers['confirmSend']['answer'] | { status: 'unknown' }> {
  const reference = crypto.randomUUID();
  try {
    return await askWalletMoxel(account, 'confirmSend', { ...params, reference });
  } catch (error) {
    if (error instanceof MoxelNotAskedError) throw error;
    // The Moxel may have stopped after sending the payment but before answering, so ask whether it was sent.
    const question = { accountId: account.id, reference };
    const found = await askWalletMoxel(account, 'findSent', question).catch(() => undefined);
    if (!found) return { status: 'unknown' };
    if (!found.transactionId) throw error;
    return { status: 'submitted', transactionId: found.transactionId };
  }
}
