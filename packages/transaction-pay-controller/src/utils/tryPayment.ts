import { type Hex, isSameHex, toHex } from '@nembra/primitives';
import {
  getLoggedLosses,
  readApproval,
  SimulationResponseSchema,
  type StateOverrides,
  type TransactionMeta,
} from '@nembra/transaction-controller';
import { VigiloChainNotSupportedError } from '@nembra/vigilo-api-service';
import * as v from 'valibot';
import { getFundingCalls } from '../payments/getFundingCalls';
import type { TransactionPayAmount, TransactionPayControllerMessenger, TransactionPayQuoteRequest } from '../types';
import { PaymentMismatchError } from './fitCallsToPayment';
import { projectLogger } from './log';

const PLENTY_WEI = toHex(10n ** 30n);

type Payment = {
  /** Its money is still to come. */
  isUnfunded?: boolean;
  /** The provider's, for the source chain. */
  calls: readonly { to: Hex; data: Hex; value?: string }[];
  messenger: TransactionPayControllerMessenger;
  request: TransactionPayQuoteRequest;
  /** What the payment costs. */
  paid: Pick<TransactionPayAmount, 'human' | 'raw'>;
  transaction: TransactionMeta;
};

/** Tries a provider's calls out. Fails when they would fail, or do something else than take what the payment costs. */
export async function tryPayment(payment: Payment): Promise<void> {
  const failure = await findFailure(payment);
  if (failure) throw new Error(`The payment would fail: ${failure}`);
}

/** The same for a payment that may fail while its money is not there yet. */
export async function refuseHiddenLosses(payment: Payment): Promise<void> {
  const { calls, isUnfunded, paid, request } = payment;
  if (calls.length === 0) return;
  try {
    // What lacks the coins that it carries would not even be tried.
    const failure = await findFailure(payment, { overrides: { [request.from]: { balance: PLENTY_WEI } } });
    const isShort = !request.isPostQuote && BigInt(request.sourceBalanceRaw) < BigInt(paid.raw);
    // A call can be made to fail now and to succeed a minute later, and then takes what no trial has shown.
    if (failure && !isUnfunded && !isShort) throw new Error(`The payment would fail: ${failure}`);
  } catch (error) {
    // Elsewhere it is the provider who can see to it that its calls cannot be tried out.
    if (!(error instanceof VigiloChainNotSupportedError)) throw error;
    projectLogger('A payment could not be tried out', error);
  }
}

async function findFailure(
  { calls, messenger, paid, request, transaction }: Payment,
  options: { overrides?: StateOverrides } = {},
): Promise<string | undefined> {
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
    ...options,
  });
  const response = v.parse(SimulationResponseSchema, answer);
  // The paid transaction may take other things, and the user has seen them.
  const transactions = response.transactions.slice(prepended.length);
  const areTold = transactions.every(({ callTrace, error }) => callTrace || error);
  if (transactions.length !== calls.length || !areTold) throw new Error('The payment could not be tried out');
  for (const { address, amount } of getLoggedLosses({ transactions }, from)) {
    const isPaid = isSameHex(address, sourceTokenAddress) && amount <= BigInt(paid.raw);
    if (!isPaid) throw new PaymentMismatchError('simulated loss');
  }
  for (const [index, call] of calls.entries()) {
    const result = transactions[index]!;
    const losses = getLoggedLosses({ transactions: [result] }, from, { withCoins: true });
    const pays = BigInt(call.value ?? '0') > 0n || losses.length > 0;
    // It could let somebody take other things later, such as a loan for which the savings stand in. No log tells of that.
    const isAllowance = isSameHex(readApproval(call)?.tokenAddress, sourceTokenAddress);
    if (!pays && !result.error && !isAllowance) throw new PaymentMismatchError('call that pays nothing');
  }
  return response.transactions.find(({ error }) => error)?.error;
}
