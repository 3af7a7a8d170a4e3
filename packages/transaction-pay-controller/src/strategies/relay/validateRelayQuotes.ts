import type { TransactionMeta } from '@nembra/transaction-controller';
import { CHAIN_ID_HYPERCORE } from '../../constants';
import { isRelayValidationEnabled } from '../../flags';
import type { TransactionPayControllerMessenger } from '../../types';
import { refuseHiddenLosses, tryPayment } from '../../utils/tryPayment';
import type { RelayPayQuote } from './quotes';

/**
 * Refuses quotes that take more than they state. If the validation flag is on, also refuses those that would fail or
 * cannot be simulated.
 */
export async function validateRelayQuotes({
  isUnfunded = false,
  messenger,
  quotes,
  signal,
  transaction,
}: {
  isUnfunded?: boolean;
  messenger: TransactionPayControllerMessenger;
  quotes: readonly RelayPayQuote[];
  signal: AbortSignal;
  transaction: TransactionMeta;
}): Promise<void> {
  const check = !isUnfunded && isRelayValidationEnabled(messenger, transaction) ? tryPayment : refuseHiddenLosses;
  await Promise.all(
    quotes.map(async ({ original: { calls }, request, sourceAmount: paid }) => {
      const isSentBySigning = request.sourceChainId === CHAIN_ID_HYPERCORE || request.isPolymarketDepositWallet;
      if (isSentBySigning || signal.aborted) return;
      await check({ calls, isUnfunded, messenger, paid, request, service: 'relay', transaction });
    }),
  );
}
