import { type Hex, isSameHex, PERMIT2_ADDRESS, readAmount, toHex } from '@nembra/primitives';
import {
  getLoggedLosses,
  readApproval,
  SimulationResponseSchema,
  type StateOverrides,
  type TransactionMeta,
  writeAllowanceQuery,
} from '@nembra/transaction-controller';
import { VigiloChainNotSupportedError } from '@nembra/vigilo-api-service';
import * as v from 'valibot';
import { getFundingCalls } from '../payments/getFundingCalls';
import type {
  PayServiceName,
  TransactionPayAmount,
  TransactionPayControllerMessenger,
  TransactionPayQuoteRequest,
} from '../types';
import { isPlainPayment, PaymentMismatchError } from './fitCallsToPayment';
import { projectLogger } from './log';
import { createContractCheck, isNearlyAll } from './quoteChecks';
import { rpcRequest } from './rpc';

/** The length of "0x" and the first value of a result. */
const FIRST_WORD = 66;
const PLENTY_WEI = toHex(10n ** 30n);

type Payment = {
  /** The money has not arrived yet. */
  isUnfunded?: boolean;
  /** The provider's calls for the source chain. */
  calls: readonly { to: Hex; data: Hex; value?: string }[];
  messenger: TransactionPayControllerMessenger;
  request: TransactionPayQuoteRequest;
  /** The payment's cost. */
  paid: Pick<TransactionPayAmount, 'human' | 'raw'>;
  service: PayServiceName;
  transaction: TransactionMeta;
};

/** Simulates a provider's calls. Throws if they would fail, or do anything but take the payment's cost. */
export async function tryPayment(payment: Payment): Promise<void> {
  const failure = await findFailure(payment);
  if (failure) throw new Error(`The payment would fail: ${failure}`);
}

/**
 * Simulates the calls again once the user has agreed and the money is there. A call that failed in the first simulation
 * did not show what it takes.
 */
export async function tryOnceMore(payment: Payment): Promise<void> {
  if (payment.calls.length > 0) await goOnWithoutTrials(tryPayment(payment));
}

/** Simulates a payment that may still fail because its money has not arrived yet. */
export async function refuseHiddenLosses(payment: Payment): Promise<void> {
  const { calls, isUnfunded, paid, request } = payment;
  if (calls.length === 0) return;
  const isShort = !request.isPostQuote && BigInt(request.sourceBalanceRaw) < BigInt(paid.raw);
  // A call that sends more coins than the account has would not be simulated at all.
  const trial = findFailure(payment, { overrides: { [request.from]: { balance: PLENTY_WEI } } }).then((failure) => {
    if (failure && !isUnfunded && !isShort) throw new Error(`The payment would fail: ${failure}`);
  });
  await goOnWithoutTrials(trial);
}

/**
 * Continues only if the chain does not support simulation. Any other failure stops the payment, because a provider
 * could cause it on purpose.
 */
async function goOnWithoutTrials(trial: Promise<void>): Promise<void> {
  try {
    await trial;
  } catch (error) {
    if (!(error instanceof VigiloChainNotSupportedError)) throw error;
    projectLogger('A payment could not be tried out', error);
  }
}

async function findFailure(
  payment: Payment,
  options: { overrides?: StateOverrides } = {},
): Promise<string | undefined> {
  const { calls, messenger, paid, request, transaction } = payment;
  const { from, sourceChainId, sourceTokenAddress } = request;
  await checkReceivers(payment);
  const prepended = await getFundingCalls(paid.human, request, transaction, messenger);
  const allowances = calls.flatMap((call) => readOpenAllowance(call, from));
  const answer = await messenger.call('VigiloApiService:simulateTransactions', sourceChainId, {
    transactions: [...prepended, ...calls, ...allowances.map(({ look }) => look)].map(({ data, to, value = '0' }) => ({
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
  // The paid transaction may take other tokens; the user has seen and approved it.
  const transactions = response.transactions.slice(prepended.length, prepended.length + calls.length);
  const looks = response.transactions.slice(prepended.length + calls.length);
  const areTold = transactions.every(({ callTrace, error }) => callTrace || error);
  const isWhole = transactions.length === calls.length && looks.length === allowances.length;
  if (!isWhole || !areTold) throw new Error('The payment could not be tried out');
  for (const { address, amount } of getLoggedLosses({ transactions }, from)) {
    const isPaid = isSameHex(address, sourceTokenAddress) && amount <= BigInt(paid.raw);
    if (!isPaid) throw new PaymentMismatchError('simulated loss');
  }
  for (const [index, call] of calls.entries()) {
    const result = transactions[index]!;
    const losses = getLoggedLosses({ transactions: [result] }, from, { withCoins: true });
    const pays = BigInt(call.value ?? '0') > 0n || losses.length > 0;
    // Such a call could let someone take other tokens later, for example as collateral for a loan. No log shows that.
    const isAllowance = isSameHex(readApproval(call)?.tokenAddress, sourceTokenAddress);
    if (!pays && !result.error && !isAllowance) throw new PaymentMismatchError('call that pays nothing');
  }
  const failure = response.transactions.find(({ error }) => error)?.error;
  if (failure) return failure;
  for (const [index, { amount }] of allowances.entries()) {
    const left = readAmount(looks[index]?.return?.slice(0, FIRST_WORD));
    // A remaining allowance could be used long afterwards, on top of the next payment.
    const isUsedUp =
      left !== undefined && isNearlyAll({ guaranteed: amount - left, promised: amount }, request, messenger);
    if (!isUsedUp) throw new PaymentMismatchError('allowance that it does not need');
  }
  return undefined;
}

/**
 * The allowance that a call gives, with a call that reads what is left of it. Permit2 is skipped, as it takes nothing
 * without a signature.
 */
function readOpenAllowance(call: Payment['calls'][number], owner: Hex) {
  const approval = readApproval(call);
  if (!approval?.value || isSameHex(approval.spender, PERMIT2_ADDRESS)) return [];
  return [{ amount: approval.value, look: { ...writeAllowanceQuery(owner, approval), value: undefined } }];
}

/** Sending coins to a contract runs its code, which may do anything with the account's funds there. */
async function checkReceivers({ calls, messenger, request, service }: Payment): Promise<void> {
  const { sourceChainId: chainId } = request;
  const isAllowed = createContractCheck(messenger, service, chainId);
  const unknown = calls.filter((call) => isPlainPayment(call) && !isAllowed(call.to));
  for (const { to } of unknown) {
    const code = await rpcRequest({ messenger, chainId, method: 'eth_getCode', params: [to, 'latest'] });
    if (code !== '0x') throw new PaymentMismatchError('paid contract');
  }
}
