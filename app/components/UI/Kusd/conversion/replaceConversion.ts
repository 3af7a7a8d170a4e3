import { providerErrors } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { Engine } from '~/core/Engine';
import { noteAnsweredRequest } from '~/screens/Confirmations';
import { addConversion, type PaymentToken } from './addConversion';
import { findConversionDraft, keepConversionDraft, readConversionUsd, toKusdUnits } from './conversionAmount';

/** Creates the same conversion on the chain of another token, and rejects the old request. */
export async function replaceKusdConversionTransactionForPayToken(
  { id, txParams }: TransactionMeta,
  payToken: PaymentToken,
): Promise<void> {
  const draft = findConversionDraft(id);
  const amount = toKusdUnits(draft?.text || readConversionUsd({ txParams }));
  const next = await addConversion({ from: txParams.from, payToken, amount });
  if (draft) keepConversionDraft(next.id, draft);
  try {
    Engine.context.ApprovalController.rejectRequest(id, providerErrors.userRejectedRequest());
    noteAnsweredRequest(id);
  } catch {
    // The user has answered the old request meanwhile, so the new one is withdrawn.
    Engine.rejectPendingApproval(next.id, undefined, { ignoreMissing: true });
  }
}
