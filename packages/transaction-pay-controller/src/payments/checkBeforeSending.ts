import type { TransactionMeta } from '@nembra/transaction-controller';
import type { PayServiceName, TransactionPayControllerMessenger, TransactionPayQuote } from '../types';
import { tryOnceMore } from '../utils/tryPayment';
import { validateFunding } from './validateFunding';
import { validateSourceBalance } from './validateSourceBalance';

/**
 * Looks once more, after the yes, whether the money is there and whether the service's calls take what was agreed. Both at
 * once, since the user waits.
 */
export async function checkBeforeSending(
  quote: TransactionPayQuote,
  calls: Parameters<typeof tryOnceMore>[0]['calls'],
  {
    messenger,
    service,
    transaction,
  }: {
    messenger: TransactionPayControllerMessenger;
    service: PayServiceName;
    transaction: TransactionMeta;
  },
): Promise<void> {
  const { request, sourceAmount: paid } = quote;
  const { isHyperliquidSource, isPostQuote, paymentOverride } = request;
  const trying = tryOnceMore({ calls, messenger, paid, request, service, transaction });
  // Without the money it fails too, and would tell less of the reason.
  trying.catch(() => undefined);
  if (!isPostQuote && !isHyperliquidSource) {
    if (paymentOverride) await validateFunding(quote, transaction, messenger);
    else await validateSourceBalance(quote, messenger, service);
  }
  await trying;
}
