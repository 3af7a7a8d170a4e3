import { getEthUsdtResetData, isEthUsdt } from '@nembra/bridge-controller';
import type { TransactionMeta } from '@nembra/transaction-controller';
import type { PayServiceName, TransactionPayControllerMessenger, TransactionPayQuote } from '../types';
import { tryOnceMore } from '../utils/tryPayment';
import { findMissingApproval } from './findMissingApproval';
import { validateFunding } from './validateFunding';
import { validateSourceBalance } from './validateSourceBalance';

/**
 * Checks again, after the user has agreed, that the money is there and that the service's calls take only what was
 * agreed. Both checks run in parallel, because the user is waiting.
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
  const approval = findMissingApproval(calls, quote, messenger);
  // This payment is sent once the earlier one has used up its allowance. Until then, USDT refuses another approval.
  const earlier = findMissingApproval(calls.slice(-1), quote, messenger);
  const isRefused = earlier && isEthUsdt(request.sourceChainId, earlier.to);
  const complete = [
    ...(isRefused ? [{ ...earlier, data: getEthUsdtResetData(earlier) }] : []),
    ...calls.slice(0, -1),
    ...(approval ? [approval] : []),
    ...calls.slice(-1),
  ];
  const trying = tryOnceMore({ calls: complete, messenger, paid, request, service, transaction });
  // Without the money this fails too, but the balance check explains the reason better.
  trying.catch(() => undefined);
  if (!isPostQuote && !isHyperliquidSource) {
    if (paymentOverride) await validateFunding(quote, transaction, messenger);
    else await validateSourceBalance(quote, messenger, service);
  }
  await trying;
}
