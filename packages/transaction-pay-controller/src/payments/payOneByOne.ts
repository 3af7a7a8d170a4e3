import { type Hex, isHex, type Json, toErrorMessage } from '@nembra/primitives';
import { createBatchId, isNonceTakenError, NoLongerDueError } from '@nembra/transaction-controller';
import * as v from 'valibot';
import type {
  PayStrategyExecuteRequest,
  PayStrategyResult,
  PayStrategyResumeRequest,
  TransactionPayQuote,
} from '../types';
import { projectLogger } from '../utils/log';
import { checkNotPaidElsewhere } from './checkNotPaidElsewhere';
import { PayError } from './errors';
import { type Expectation, ExpectationSchema } from './expectation';
import { describeExpectation } from './expectedMoney';
import { findPaymentSteps, type StepsRequest, sendPaymentSteps } from './paymentSteps';

const HexSchema = v.custom<Hex>((value) => isHex(value));
/** What the journal has of the quote that is being paid. */
const ProgressSchema = v.object({
  index: v.number(),
  count: v.number(),
  batch: v.optional(v.object({ transactionId: v.string(), batchId: HexSchema, callCount: v.number() })),
  sourceHash: v.optional(HexSchema),
  /** What the provider is asked by. */
  reference: v.record(v.string(), v.string()),
  /** By what the chains tell how it has ended. */
  expectation: v.optional(ExpectationSchema),
});

/** With `expiresAt` the provider can take the money by what it was handed over, until then. */
export type Reference = Record<string, string>;

/** How one provider takes a quote's money and tells of it. */
export type PaymentWay<Original> = {
  /** By what the provider is asked for the payment. It is stored, so no signature may stand in it. */
  getReference?(quote: TransactionPayQuote<Original>): Reference | Promise<Reference>;
  /** The calls that the account sends itself. Nothing where it only signs. */
  prepare(quote: TransactionPayQuote<Original>): Promise<StepsRequest | undefined>;
  /**
   * Gives the provider what it needs besides. Fails only when the provider certainly does nothing. False when nobody knows
   * whether it will: then the account sends no calls.
   */
  handOver?(quote: TransactionPayQuote<Original>): Promise<boolean | undefined>;
  /** Who gets the money back that cannot be used, where that is not the payer. */
  getRefundee?(quote: TransactionPayQuote<Original>): Promise<Hex>;
  /** Waits for the end, and gives the hash on the target chain. */
  follow(reference: Reference, sourceHash: Hex | undefined, expectation?: Expectation): Promise<Hex>;
};

/** Pays quote after quote, each to its end. */
export async function payOneByOne<Original>(
  { quotes, ...run }: PayStrategyExecuteRequest<Original>,
  way: PaymentWay<Original>,
): Promise<PayStrategyResult> {
  let result: PayStrategyResult = { transactionHash: undefined };
  for (const [index, quote] of quotes.entries()) {
    result = await payOnce(run, {
      place: { index, count: quotes.length },
      reference: await way.getReference?.(quote),
      prepare: async () => {
        // Later quotes belong to a payment that has begun.
        const lookAgain = async () => {
          if (index === 0) await checkNotPaidElsewhere(quote, run.transaction, run.messenger);
        };
        const [steps] = await Promise.all([way.prepare(quote), lookAgain()]);
        return steps && { ...steps, lookAgain };
      },
      handOver: async () => way.handOver?.(quote),
      expect: async () => {
        const { from, refundTo = from } = quote.request;
        return describeExpectation(quote, (await way.getRefundee?.(quote)) ?? refundTo, run.messenger);
      },
      follow: way.follow,
    });
  }
  return result;
}

type OnePayment = Pick<PaymentWay<unknown>, 'follow'> & {
  place?: { index: number; count: number };
  reference?: Reference;
  prepare(): Promise<StepsRequest | undefined>;
  handOver?(): Promise<boolean | undefined>;
  expect?(): Promise<Expectation>;
};

/** What could not be taken back is in the journal before it happens. */
export async function payOnce(
  { journal, messenger, transaction }: Pick<PayStrategyExecuteRequest, 'journal' | 'messenger' | 'transaction'>,
  { expect, follow, handOver, place = { index: 0, count: 1 }, prepare, reference = {} }: OnePayment,
): Promise<PayStrategyResult> {
  const [steps, expectation] = await Promise.all([prepare(), expect?.()]);
  const batch = steps && {
    transactionId: transaction.id,
    batchId: createBatchId(),
    callCount: steps.transactions.length,
  };
  const progress = { ...place, reference, ...(batch && { batch }), ...(expectation && { expectation }) };
  await journal.note(progress, { isUnderWay: true });
  const isAgreed = (await handOver?.().catch(throwAsPayError)) !== false;
  const sourceHash =
    isAgreed && batch ? await unlessTaken(reference, sendPaymentSteps(batch, steps, messenger)) : undefined;
  if (sourceHash) {
    // The money has left. Whatever keeps this from being noted must not keep it from being followed.
    await journal
      .note({ ...progress, sourceHash }, { isUnderWay: true })
      .catch((error) => projectLogger('The hash of a payment could not be noted', error));
  }
  return { transactionHash: await follow(reference, sourceHash, expectation) };
}

/** The record is there already, and tells why nothing has left. */
function throwAsPayError(error: unknown): never {
  const isRepeated = error instanceof NoLongerDueError || isNonceTakenError(error);
  throw isRepeated ? new PayError(toErrorMessage(error), 'repeated') : error;
}

/** Told as failed, a payment would be made again, though its provider can still take it. */
async function unlessTaken({ expiresAt }: Reference, sending: Promise<Hex>): Promise<Hex | undefined> {
  try {
    return await sending;
  } catch (error) {
    if (!expiresAt) return throwAsPayError(error);
    projectLogger('The calls of a payment have failed, and its provider can still take it', error);
    return undefined;
  }
}

/** Follows the quote that was being paid when the app was closed. Sends nothing. */
export async function resumeOneByOne<Original>(
  { messenger, progress }: Pick<PayStrategyResumeRequest, 'messenger'> & { progress: Json },
  way: Pick<PaymentWay<Original>, 'follow'>,
): Promise<PayStrategyResult> {
  const { batch, count, expectation, index, reference, sourceHash } = v.parse(ProgressSchema, progress);
  const hash = sourceHash ?? (batch && (await unlessTaken(reference, findPaymentSteps(batch, messenger))));
  const transactionHash = await way.follow(reference, hash, expectation);
  if (index < count - 1) throw new PayError('The app was closed before all of the payment was sent', 'interrupted');
  return { transactionHash };
}
