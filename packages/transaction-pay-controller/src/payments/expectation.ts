import { type Hex, isHex, isObject } from '@nembra/primitives';
import * as v from 'valibot';

const HexSchema = v.custom<Hex>((value) => isHex(value));
export const MoneySchema = v.object({
  account: HexSchema,
  chainId: HexSchema,
  token: HexSchema,
  /** In smallest units. */
  amount: v.string(),
  /** The balance before the payment. Absent if no node has reported it. */
  note: v.optional(v.object({ balance: v.string(), block: HexSchema })),
});
/** Money that should reach an account. */
export type ExpectedMoney = v.InferOutput<typeof MoneySchema>;

/** The money by which the chains later show how a payment ended. */
export const ExpectationSchema = v.object({ arrival: v.optional(MoneySchema), refund: MoneySchema });
export type Expectation = v.InferOutput<typeof ExpectationSchema>;

/**
 * The journal entry of the part that is being paid. A purchase and a payment with a later deposit keep it within their
 * own entries.
 */
export function findCurrentPart(progress: unknown): unknown {
  const { exchange, payment = exchange } = isObject(progress) ? progress : {};
  return payment === undefined ? progress : findCurrentPart(payment);
}
