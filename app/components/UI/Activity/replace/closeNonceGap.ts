import { toast } from '@nembra/design-system';
import { ORIGIN_NEMBRA } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { strings } from '~/locales/i18n';
import { requestConfirmation } from '~/screens/Confirmations';
import { AppLogger } from '~/util/logger';
import { addTransaction } from '~/util/transaction-controller';

/** Asks the user for a payment of nothing to the account itself, with the nonce that a transaction waits for. */
export async function closeNonceGap({ missingNonce, networkClientId, txParams }: TransactionMeta): Promise<void> {
  const { from } = txParams;
  const fill = { from, to: from, value: '0x0', nonce: missingNonce } as const;
  try {
    await requestConfirmation(() => addTransaction(fill, { networkClientId, origin: ORIGIN_NEMBRA }));
  } catch (error) {
    AppLogger.error(error, 'A missing nonce could not be used');
    toast({ title: strings('transactions.not_sent'), severity: 'danger' });
  }
}
