import { isSameHex, toHex } from '@nembra/primitives';
import { getLoggedLosses, SimulationResponseSchema, type TransactionMeta } from '@nembra/transaction-controller';
import * as v from 'valibot';
import { CHAIN_ID_HYPERCORE } from '../../constants';
import { isRelayValidationEnabled } from '../../flags';
import { getPrependedCalls } from '../../payments/getPrependedCalls';
import type { TransactionPayControllerMessenger } from '../../types';
import { PaymentMismatchError } from '../../utils/fitCallsToPayment';
import type { RelayPayQuote } from './quotes';

/** Tries the calls out, and refuses quotes that would fail or take more than they say. */
export async function validateRelayQuotes({
  messenger,
  quotes,
  signal,
  transaction,
}: {
  messenger: TransactionPayControllerMessenger;
  quotes: readonly RelayPayQuote[];
  signal: AbortSignal;
  transaction: TransactionMeta;
}): Promise<void> {
  if (!isRelayValidationEnabled(messenger, transaction)) return;
  await Promise.all(
    quotes.map(async ({ original, request, sourceAmount }) => {
      const { from, isPolymarketDepositWallet, sourceChainId, sourceTokenAddress } = request;
      if (sourceChainId === CHAIN_ID_HYPERCORE || isPolymarketDepositWallet || signal.aborted) return;
      const prepended = await getPrependedCalls(request, transaction, messenger);
      const calls = [...prepended, ...original.calls];
      const answer = await messenger.call('VigiloApiService:simulateTransactions', sourceChainId, {
        transactions: calls.map(({ data, to, value = '0' }) => ({ from, to, data, value: toHex(value) })),
        withCallTrace: true,
        withLogs: true,
      });
      const response = v.parse(SimulationResponseSchema, answer);
      const failure = response.transactions.find(({ error }) => error)?.error;
      if (failure) throw new Error(`The payment would fail: ${failure}`);
      // The paid transaction may take other things, and the user has seen them.
      if (prepended.length > 0) return;
      for (const { address, amount } of getLoggedLosses(response, from)) {
        const isPaid = isSameHex(address, sourceTokenAddress) && amount <= BigInt(sourceAmount.raw);
        if (!isPaid) throw new PaymentMismatchError('simulated loss');
      }
    }),
  );
}
