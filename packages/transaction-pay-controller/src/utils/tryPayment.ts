import { type Hex, isSameHex, toHex } from '@nembra/primitives';
import { getLoggedLosses, SimulationResponseSchema, type TransactionMeta } from '@nembra/transaction-controller';
import * as v from 'valibot';
import { getFundingCalls } from '../payments/getFundingCalls';
import type { TransactionPayAmount, TransactionPayControllerMessenger, TransactionPayQuoteRequest } from '../types';
import { PaymentMismatchError } from './fitCallsToPayment';
import { projectLogger } from './log';

type Payment = {
  /** The provider's, for the source chain. */
  calls: readonly { to: Hex; data: Hex; value?: string }[];
  messenger: TransactionPayControllerMessenger;
  request: TransactionPayQuoteRequest;
  /** What the payment costs. */
  paid: Pick<TransactionPayAmount, 'human' | 'raw'>;
  transaction: TransactionMeta;
};

/** Tries a provider's calls out. Fails when they would fail, or take something else than the payment costs. */
export async function tryPayment({ calls, messenger, paid, request, transaction }: Payment): Promise<void> {
  const { from, sourceChainId, sourceTokenAddress } = request;
  const prepended = await getFundingCalls(paid.human, request, transaction, messenger);
  const answer = await messenger.call('VigiloApiService:simulateTransactions', sourceChainId, {
    transactions: [...prepended, ...calls].map(({ data, to, value = '0' }) => ({
      from,
      to,
      data,
      value: toHex(value),
    })),
    withCallTrace: true,
    withLogs: true,
  });
  const response = v.parse(SimulationResponseSchema, answer);
  // The paid transaction may take other things, and the user has seen them.
  const byProvider = { ...response, transactions: response.transactions.slice(prepended.length) };
  for (const { address, amount } of getLoggedLosses(byProvider, from)) {
    const isPaid = isSameHex(address, sourceTokenAddress) && amount <= BigInt(paid.raw);
    if (!isPaid) throw new PaymentMismatchError('simulated loss');
  }
  const failure = response.transactions.find(({ error }) => error)?.error;
  if (failure) throw new Error(`The payment would fail: ${failure}`);
}

/** The same where a payment need not wait for whoever tries it out: only what is found to take more is refused. */
export async function refuseHiddenLosses(payment: Payment): Promise<void> {
  if (payment.calls.length === 0) return;
  try {
    await tryPayment(payment);
  } catch (error) {
    if (error instanceof PaymentMismatchError) throw error;
    projectLogger('A payment could not be tried out', error);
  }
}
