import { type Hex, isHex, type Json, toErrorMessage } from '@nembra/primitives';
import { createBatchId, isNonceTakenError } from '@nembra/transaction-controller';
import * as v from 'valibot';
import type {
  PayStrategyExecuteRequest,
  PayStrategyResult,
  PayStrategyResumeRequest,
  TransactionPayQuote,
} from '../types';
import { projectLogger } from '../utils/log';
import { PayError } from './errors';
import { type Expectation, ExpectationSchema } from './expectation';
import { describeExpectation } from './expectedMoney';
import { findPaymentSteps, type StepsRequest, sendPaymentSteps } from './paymentSteps';

const HexSchema = v.custom<Hex>((value) => isHex(value));
/** The journal entry of the quote that is being paid. */
const ProgressSchema = v.object({
  index: v.number(),
  count: v.number(),
  batch: v.optional(v.object({ transactionId: v.string(), batchId: HexSchema, callCount: v.number() })),
  sourceHash: v.optional(HexSchema),
  /** The ids that the provider's status is requested with. */
  reference: v.record(v.string(), v.string()),
  /** The money by which the chains show how the payment ended. */
  expectation: v.optional(ExpectationSchema),
});

/** If `expiresAt` is set, the provider can take the money until then with what it was handed. */
export type Reference = Record<string, string>;

/** How one provider is paid and how its payment is followed. */
export type PaymentWay<Original> = {
  /** The ids for status requests. They are stored, so they must contain no signature. */
  getReference?(quote: TransactionPayQuote<Original>): Reference | Promise<Reference>;
  /** The calls that the account sends itself. Undefined if it only signs. */
  prepare(quote: TransactionPayQuote<Original>): Promise<StepsRequest | undefined>;
  /**
   * Hands the provider what else it needs. Throws only if the provider certainly does nothing. Returns false if that is
   * unknown: then the account sends no calls.
   */
  handOver?(quote: TransactionPayQuote<Original>): Promise<boolean | undefined>;
  /** The account that receives a refund, if it is not the payer. */
  getRefundee?(quote: TransactionPayQuote<Original>): Promise<Hex>;
  /** Waits for the end, and returns the hash on the target chain. */
  follow(reference: Reference, sourceHash: Hex | undefined, expectation?: Expectation): Promise<Hex>;
};

/** Pays the quotes one after another, each to its end. */
export async function payOneByOne<Original>(
  { quotes, ...run }: PayStrategyExecuteRequest<Original>,
  way: PaymentWay<Original>,
): Promise<PayStrategyResult> {
  let result: PayStrategyResult = { transactionHash: undefined };
  for (const [index, quote] of quotes.entries()) {
    result = await payOnce(run, {
      place: { index, count: quotes.length },
      reference: await way.getReference?.(quote),
      prepare: () => way.prepare(quote),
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

/** Pays one quote. Everything irreversible is written to the journal before it happens. */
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
    // The money has left. If the journal cannot be written, the payment must still be followed.
    await journal
      .note({ ...progress, sourceHash }, { isUnderWay: true })
      .catch((error) => projectLogger('The hash of a payment could not be noted', error));
  }
  return { transactionHash: await follow(reference, sourceHash, expectation) };
}

/** The transaction record exists already and explains why nothing was sent. */
function throwAsPayError(error: unknown): never {
  throw isNonceTakenError(error) ? new PayError(toErrorMessage(error), 'repeated') : error;
}

/** Ignores a failure while the provider can still take the money: a payment reported as failed would be made again. */
async function unlessTaken({ expiresAt }: Reference, sending: Promise<Hex>): Promise<Hex | undefined> {
  try {
    return await sending;
  } catch (error) {
    if (!expiresAt) return throwAsPayError(error);
    projectLogger('The calls of a payment have failed, and its provider can still take it', error);
    return undefined;
  }
}

/** Follows the quote that was being paid when the app was closed. It sends nothing. */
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
