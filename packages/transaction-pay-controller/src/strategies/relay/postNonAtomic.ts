import { type Hex, isHex, isSameHex, type Json } from '@nembra/primitives';
import * as v from 'valibot';
import { PayError } from '../../payments/errors';
import { findMoney } from '../../payments/expectedMoney';
import { followPayment } from '../../payments/followPayment';
import {
  resumeMoneyAccountVaultDeposit,
  submitMoneyAccountVaultDeposit,
} from '../../payments/submitMoneyAccountVaultDeposit';
import { waitForUnlock } from '../../payments/waitForUnlock';
import type {
  PaymentJournal,
  PayStrategyExecuteRequest,
  PayStrategyResult,
  PayStrategyResumeRequest,
} from '../../types';
import { log } from './log';
import type { RelayPayQuote } from './quotes';
import { FALLBACK_HASH } from './relayApi';

// Payments whose own calls cannot run together with them: the money that arrives in the money account is deposited into
// its vault afterwards.

const HexSchema = v.custom<Hex>((value) => isHex(value));
const SettlementSchema = v.object({
  recipient: HexSchema,
  tokenAddress: HexSchema,
  chainId: HexSchema,
  minimumAmount: v.string(),
});
type Settlement = v.InferOutput<typeof SettlementSchema>;
const DepositSchema = v.object({
  sourceAmountRaw: v.string(),
  fromBlock: v.optional(HexSchema),
  progress: v.unknown(),
});
type Deposit = v.InferOutput<typeof DepositSchema>;
const ProgressSchema = v.object({
  settlement: v.optional(SettlementSchema),
  payment: v.optional(v.custom<Json>(() => true)),
  deposit: v.optional(DepositSchema),
});

export const readSettlement = (progress: Json) => v.parse(ProgressSchema, progress);

export function describeSettlement({ arrival, original, request }: RelayPayQuote): Settlement {
  const { amount, minimumAmount = amount } = original.details.currencyOut;
  return {
    recipient: arrival?.account ?? request.from,
    tokenAddress: request.targetTokenAddress,
    chainId: request.targetChainId,
    minimumAmount,
  };
}

export const withSettlement = (journal: PaymentJournal, settlement: Settlement): PaymentJournal => ({
  note: (payment, options) => journal.note({ settlement, payment }, options),
});

type Run = Pick<PayStrategyExecuteRequest, 'journal' | 'messenger' | 'signal' | 'transaction'>;

export async function submitPostNonAtomic(
  settlement: Settlement,
  settlementHash: Hex | undefined,
  run: Run,
): Promise<PayStrategyResult> {
  const { amountRaw: sourceAmountRaw, blockNumber: fromBlock } = await resolveSettledAmount(
    settlement,
    settlementHash,
    run,
  );
  await waitForUnlock(run.messenger);
  const amounts = { sourceAmountRaw, ...(fromBlock && { fromBlock }) };
  const deposit = submitMoneyAccountVaultDeposit({
    ...run,
    ...amounts,
    journal: withDeposit(run.journal, settlement, amounts),
    moneyAccountAddress: settlement.recipient,
  });
  return orArrival(deposit, run, settlementHash);
}

/** The money has arrived before the deposit begins, so a failed deposit must not make the payment seem to have failed. */
async function orArrival(
  deposit: Promise<PayStrategyResult>,
  { signal }: Pick<Run, 'signal'>,
  settlementHash: Hex = FALLBACK_HASH,
): Promise<PayStrategyResult> {
  try {
    return await deposit;
  } catch (error) {
    // The next start of the app continues a deposit that was only interrupted.
    if (signal.aborted) throw error;
    log('The money stays outside the vault', error);
    return { transactionHash: settlementHash };
  }
}

export async function resumePostNonAtomic(
  settlement: Settlement,
  { progress, ...amounts }: Deposit,
  request: PayStrategyResumeRequest,
): Promise<PayStrategyResult> {
  const deposit = {
    ...request,
    ...amounts,
    journal: withDeposit(request.journal, settlement, amounts),
    moneyAccountAddress: settlement.recipient,
  };
  const resumed = resumeMoneyAccountVaultDeposit({ ...deposit, progress: progress as Json }).catch((error) => {
    if (!(error instanceof PayError) || error.code !== 'interrupted') throw error;
    // The money is in the account, and nothing has been sent from it.
    return submitMoneyAccountVaultDeposit(deposit);
  });
  return orArrival(resumed, request);
}

const withDeposit = (
  journal: PaymentJournal,
  settlement: Settlement,
  amounts: Omit<Deposit, 'progress'>,
): PaymentJournal => ({
  note: (progress, options) => journal.note({ settlement, deposit: { ...amounts, progress } } as Json, options),
});

const RECEIPT_INTERVAL_MS = 3_000;
const MOST_LOOKS = 20;

/**
 * The arrived amount as the chain shows it. A node may see the transaction late or never; the guaranteed amount is used
 * then.
 */
async function resolveSettledAmount(
  { chainId, minimumAmount, recipient, tokenAddress }: Settlement,
  txHash: Hex | undefined,
  { messenger, signal }: Pick<Run, 'messenger' | 'signal'>,
): Promise<{ amountRaw: string; blockNumber?: Hex }> {
  if (!txHash || isSameHex(txHash, FALLBACK_HASH)) {
    log('Resolved settled amount from quote minimum output', { minimumAmount });
    return { amountRaw: minimumAmount };
  }
  const money = { account: recipient, chainId, token: tokenAddress };
  let looks = 0;
  return followPayment({
    signal,
    intervalMs: RECEIPT_INTERVAL_MS,
    ask: async () => {
      looks += 1;
      const { amount, blockNumber } = (await findMoney(money, txHash, messenger).catch(() => undefined)) ?? {};
      if (!blockNumber && looks < MOST_LOOKS) return undefined;
      log('Resolved settled amount', { settlementHash: txHash, onChainAmount: amount, minimumAmount });
      return { amountRaw: amount ? String(amount) : minimumAmount, ...(blockNumber && { blockNumber }) };
    },
  });
}
