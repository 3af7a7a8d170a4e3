import { toast } from '@nembra/design-system';
import { ORIGIN_NEMBRA } from '@nembra/primitives';
import { NoLongerDueError, type TransactionMeta } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { requestConfirmation } from '~/screens/Confirmations';
import { AppLogger } from '~/util/logger';
import { addTransaction } from '~/util/transaction-controller';

/** Asks the user to send zero to their own account with the missing nonce, so that later transactions can continue. */
export async function closeNonceGap({ missingNonce, networkClientId, txParams }: TransactionMeta): Promise<void> {
  const { from } = txParams;
  const fill = { from, to: from, value: '0x0', nonce: missingNonce } as const;
  // Another payment may have used the nonce meanwhile, perhaps from another phone, and must not be replaced.
  const lookAgain = async () => {
    const { TransactionController } = EngineHolder.context;
    const { nonceDetails, releaseLock } = await TransactionController.getNonceLock(from, networkClientId);
    releaseLock();
    // After a slow signature, `nextNonce` already counts this payment itself.
    if (nonceDetails.firstFreeNonce !== Number(missingNonce)) throw new NoLongerDueError('ended');
  };
  try {
    await requestConfirmation(() => addTransaction(fill, { networkClientId, origin: ORIGIN_NEMBRA, lookAgain }));
  } catch (error) {
    AppLogger.error(error, 'A missing nonce could not be used');
    toast({ title: strings('transactions.not_sent'), severity: 'danger' });
  }
}
